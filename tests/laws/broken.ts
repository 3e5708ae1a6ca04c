// What is wrong in the program today. A pair that is mended turns red until it is struck off here; what is left are its twins.

const mainShell = ['general store', 'garments', 'electric', 'distributor', 'computer']
const mobile = ['mobile shop, accessories', 'mobile shop, phones']
/** the kinds on the shop template */
const template = ['hardware', 'auto parts', 'pharmacy']

const retyped = [...mainShell, 'mobile shop, accessories']

/** The kinds that break each law. */
export const broken: Record<string, readonly string[]> = {
  // two people may have one name; but the main shell finds a bill's customer by it, and refuses the second on one counter
  'a customer whom both counters enter has one khata': [
    ...mainShell,
    ...mobile,
    ...template,
    'print shop',
    'air tickets',
    'tour operator, tickets',
    'tour operator, counter',
  ],
  // the form of a refund asks how much is paid out, and begins with all of it
  'what an advance has paid for is an advance again when it comes back': ['tour operator, tickets'],
  // a refund note names no invoice, so two of them are two refunds
  'a bill taken back at two counters counts once': ['tour operator, vouchers'],
  'a bill taken back here while it is corrected there is one or the other': ['tour operator, vouchers'],
  'a bill taken back here while it is corrected there, which is heard of first, is one or the other': [
    'tour operator, vouchers',
  ],
  // a purchase has no date there: one that is typed after a count came after it
  'a purchase that is deleted to be typed anew brings its goods once, whatever a count had found': ['restaurant'],
  'what comes every day was not typed twice: a purchase that is deleted to be typed anew brings its goods once': [
    'restaurant',
  ],
  // a purchase is deleted there and typed anew, and nobody knows that the new one is the old one
  'a purchase of 10 pieces, typed as 100, that a count has found out, is put right without a trace': retyped,
  'a purchase of 100 pieces, typed as 10, that a count has found out, is put right without a trace': retyped,
  'a purchase of other goods, that a count has found out, is put right without a trace': retyped,
  'a purchase of 10 pieces, typed as 100, that the other counter has found out, is corrected without a trace': retyped,
  // its stock goes by the times on its records; people are told that the clocks differ
  'a shelf is as the last counter has counted it, though its clock is behind': ['restaurant'],
  'what the other counter sells once the time was set back leaves a shelf that was counted before': ['restaurant'],
}

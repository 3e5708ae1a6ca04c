// What is wrong in the program today. A pair that is mended turns red until it is struck off here; what is left are its twins.

const mainShell = ['general store', 'garments', 'electric', 'distributor', 'computer']
const mobile = ['mobile shop, accessories', 'mobile shop, phones']
/** the kinds on the shop template */
const template = ['hardware', 'auto parts', 'pharmacy']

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
  // what comes back is paid in cash, or goes to the khata
  'a bill paid by bank, wholly taken back, leaves every figure as before': ['hardware'],
  // the form of a refund asks how much is paid out, and begins with all of it
  'what an advance has paid for is an advance again when it comes back': ['tour operator, tickets'],
  // what he is to get back stands beside what he owes, and waits for a payment
  'what a customer had paid before the program came is taken off his next bill': ['air tickets'],
  // a refund note names no invoice, so two of them are two refunds
  'a bill taken back at two counters counts once': ['tour operator, vouchers'],
  'a bill taken back here while it is corrected there is one or the other': ['tour operator, vouchers'],
  'a bill taken back here while it is corrected there, which is heard of first, is one or the other': [
    'tour operator, vouchers',
  ],
  // its stock begins with the last count: what was bought before has no part in it
  'a purchase that is deleted takes its goods, also after a count, and the next one holds': ['restaurant'],
  'a purchase that is corrected moves the difference, also after a count, and the next one holds': ['restaurant'],
  // its stock goes by the times on its records; people are told that the clocks differ
  'a shelf is as the last counter has counted it, though its clock is behind': ['restaurant'],
  'what the other counter sells once the time was set back leaves a shelf that was counted before': ['restaurant'],
}

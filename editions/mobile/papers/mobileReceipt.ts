/*
 * Builds the shop's papers that are not bills on top of the common receipt layout, and shows the
 * warranty card. A caller gives the parts that differ, `mobileReceipt` adds the shop's header,
 * codes and customer rows, and the result goes to the paper sheet. The warranty card is also
 * written out as plain text from the same rows.
 */
import { formatDate } from '#core/formats/dates.ts'
import { barcodeTextOf, filledRows, linesBlock, type ReceiptData, receiptData } from '#core/receipts/receipt.ts'
import { receiptHeader } from '#core/receipts/receiptHeader.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { receiptShop } from '#core/receipts/saleReceipt.ts'
import { type ImeiRecord, unitDetailLine, unitNumberKey, warrantyEnd, warrantyText } from '#core/serials/imeiRecord.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { openPaperSheet } from '#editions/shared/papers/paper.tsx'
import { numberWord, shopName } from '../phoneShop.ts'

/**
 * Gives "05 Jan 2027".
 */
export const longDate = 'dd MMM yyyy'
export const longDateTime = 'dd MMM yyyy, hh:mm a'

/**
 * What each paper must decide for itself; `summaryRows` and `page` may be left out. The notes are
 * plain lines here and become a block of the receipt.
 */
type Parts = Pick<
  ReceiptData,
  | 'title'
  | 'subtitle'
  | 'billNo'
  | 'customerName'
  | 'customerPhone'
  | 'metaRows'
  | 'totalLabel'
  | 'total'
  | 'settled'
  | 'stamp'
> &
  Partial<Pick<ReceiptData, 'summaryRows' | 'page'>> & { notes: readonly string[] }

/** A paper of the mobile shop that is no bill: a job slip, a warranty card. */
export function mobileReceipt(shop: ShopController, { notes, ...parts }: Parts): ReceiptData {
  // The order matters. `parts` comes after the defaults so that a paper can bring its own
  // `summaryRows`, and `metaRows` comes after `parts` because it would otherwise be overwritten
  // without the two customer rows. Without notes there is no block at all, not an empty one.
  return receiptData({
    ...receiptHeader({ ...receiptShop(shop), name: shopName(shop) }),
    kind: 'receipt',
    date: Date.now(),
    paymentMethod: '',
    summaryRows: [],
    blocks: notes.length > 0 ? [linesBlock('Note', ...notes)] : [],
    barcodeText: barcodeTextOf(parts.billNo),
    qrData: receiptQrPayload('MOB', parts.title, parts.billNo, parts.total),
    qrTitle: 'Tallivo',
    qrCaption: 'Mobile Shop',
    ...parts,
    metaRows: [
      ...parts.metaRows,
      ['Customer', parts.customerName, 'offPage'],
      ['Mobile no.', parts.customerPhone, 'offPage'],
    ],
  })
}

const warrantyNotes = [
  'Warranty ke liye ye card saath layein.',
  'Toota hua, paani laga ya khola hua phone warranty mein nahi.',
]

/**
 * Derived from the unit's number, not counted, so a card printed again has the same number: the
 * key 356789012345678 gives WC-345678. A key shorter than six characters is used whole.
 */
export const warrantyCardNo = (unit: ImeiRecord): string => `WC-${unitNumberKey(unit.imei).slice(-6)}`

export function showWarrantyCard(shop: ShopController, unit: ImeiRecord): Promise<void> {
  const word = numberWord(shop)
  // Decides both the stamp and the settled state, so the two agree on one card.
  const isRunning = warrantyEnd(unit) > Date.now()
  // Rows without a value drop out, such as the one for a second number that the phone does not
  // have.
  const metaRows = filledRows([
    ['Mobile', unit.model],
    [word, unit.imei],
    [`${word} 2`, unit.imei2],
    ['Detail', unitDetailLine(unit)],
    ['Bika', formatDate(unit.soldAt, longDate)],
    ['Warranty', warrantyText(unit)],
    ['Kab tak', formatDate(warrantyEnd(unit), longDate)],
  ])
  const receipt = mobileReceipt(shop, {
    title: 'WARRANTY CARD',
    page: 'warranty',
    subtitle: unit.model,
    billNo: warrantyCardNo(unit),
    customerName: unit.customerName,
    customerPhone: unit.phone,
    metaRows,
    totalLabel: 'QEEMAT',
    total: unit.soldPrice,
    settled: isRunning,
    stamp: isRunning ? 'WARRANTY' : 'KHATAM',
    notes: warrantyNotes,
  })
  // The receipt gets its customer row inside `mobileReceipt`, which these rows never pass through,
  // so the text adds its own.
  const lines = filledRows([...metaRows, ['Customer', unit.customerName]]).map(([label, value]) => `${label}: ${value}`)
  // The empty last item ends the text with a line break.
  const text = [shopName(shop), receipt.title, ...lines, ...warrantyNotes, ''].join('\n')
  return openPaperSheet(shop, { receipt, text, slip: () => text })
}

import { filledRows, type LabelValue } from '#core/receipts/receipt.ts'
import type { BooksStore } from '#editions/shopTemplate/BooksStore.ts'
import type { BooksBill } from '#editions/shopTemplate/bills/bill.ts'
import { type BillLayout, partyPhone, specialRate } from '#editions/shopTemplate/papers/billPaper.ts'

const partyRows = (books: BooksStore, bill: BooksBill): LabelValue[] =>
  filledRows([
    ['Phone', partyPhone(books, bill)],
    ['Site', bill.site],
    ['Rate', specialRate(books, bill)],
  ])

export const billLayout: BillLayout = {
  qrCaption: 'Wapsi ke liye ye bill sath layein.',
  rows: (books, bill) =>
    [...partyRows(books, bill), ['Items', `${bill.lines.length}`]].map(([label, value]) => [label, value, 'offPage']),
  slipRows: (books, bill) => partyRows(books, bill).map((row) => row.join(': ')),
  lineNote: ({ shade }) => (shade ? `Shade: ${shade}` : ''),
  chatNote: ({ shade }) => (shade ? ` (${shade})` : ''),
  freight: { picture: 'Delivery / kiraya', slip: 'Delivery' },
  detailedSlip: true,
}

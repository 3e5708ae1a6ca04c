import { filledRows, type LabelValue } from '../../core/receipts/receipt.ts'
import type { BooksStore } from '../books/BooksStore.ts'
import type { BooksBill } from '../books/bills/bill.ts'
import { counterKeys } from '../books/counter/counterKeys.ts'
import { type BillLayout, partyPhone, specialRate } from '../books/papers/billPaper.ts'

export const keys = counterKeys('Hardware ka counter', {
  search: ['hw.search', 'Item search'],
  party: ['hw.party', 'Customer'],
  rate: ['hw.rate', 'Rate'],
  udhaar: ['hw.udhaar', 'Udhaar'],
  delivery: ['hw.delivery', 'Delivery'],
  disc: ['hw.disc', 'Discount'],
  qty: ['hw.qty', 'Miqdar'],
  unit: ['hw.unit', 'Unit'],
  given: ['hw.given', 'Cash diya'],
  hold: ['hw.hold', 'Bill hold'],
  held: ['hw.held', 'Ruke hue bills'],
  save: ['hw.save', 'Save + Print'],
  wa: ['hw.wa', 'WhatsApp'],
  quote: ['hw.quote', 'Quotation'],
  clear: ['hw.clear', 'Sab hatayein'],
})

const partyRows = (books: BooksStore, bill: BooksBill): LabelValue[] =>
  filledRows([
    ['Phone', partyPhone(books, bill)],
    ['Site', bill.site],
    ['Rate', specialRate(books, bill)],
  ])

export const billLayout: BillLayout = {
  qrCaption: 'Wapsi ke liye ye bill sath layein.',
  rows: (books, bill) => [...partyRows(books, bill), ['Items', `${bill.lines.length}`]],
  slipRows: (books, bill) => [
    ...partyRows(books, bill).map((row) => row.join(': ')),
    ...(bill.cancelled ? ['*** CANCEL ***'] : []),
  ],
  lineNote: ({ shade }) => (shade ? `Shade: ${shade}` : ''),
  chatNote: ({ shade }) => (shade ? ` (${shade})` : ''),
  freight: { picture: 'Delivery / kiraya', slip: 'Delivery' },
  detailedSlip: true,
}

/*
 * Gives the shared shop counter its auto parts wording: names for the counter's keys, and the
 * extra rows and notes on a bill's papers. The layout's functions read the bill or line they are
 * handed and keep no state.
 */
import { filledRows } from '../../core/receipts/receipt.ts'
import { counterKeys } from '../books/counter/counterKeys.ts'
import type { BillLayout } from '../books/papers/billPaper.ts'
import type { AutoPartsStore } from './kind.ts'

export const keys = counterKeys('Auto parts ka counter', {
  search: ['ap.search', 'Part search'],
  party: ['ap.party', 'Customer'],
  rate: ['ap.rate', 'Rate badlein'],
  udhaar: ['ap.udhaar', 'Udhaar'],
  site: ['ap.gari', 'Gari'],
  delivery: ['ap.bilty', 'Bilty / kiraya'],
  salesman: ['ap.salesman', 'Salesman'],
  disc: ['ap.disc', 'Discount'],
  given: ['ap.given', 'Abhi diye'],
  save: ['ap.save', 'Save + Print'],
})

export const billLayout: BillLayout = {
  qrCaption: 'Warranty / wapsi ke liye ye bill sath layein.',
  // The NTN goes only on a bill that bears tax; otherwise its value is blank.
  rows: ({ settings }: AutoPartsStore, { site, salesman = '', tax }) => [
    ['Gari', site],
    ['Salesman', salesman],
    ['NTN', tax ? settings.ntn : ''],
  ],
  slipRows: (_books, { site, salesman = '' }) =>
    filledRows([
      ['Gari', site],
      ['Salesman', salesman],
    ]).map((row) => row.join(': ')),
  lineNote: ({ pno }) => (pno ? `Part # ${pno}` : ''),
  chatNote: ({ pno }) => (pno ? ` [${pno}]` : ''),
  freight: { picture: 'Bilty / kiraya', slip: 'Bilty/kiraya' },
  detailedSlip: false,
  // This is the percent set now, not one kept with the bill.
  gstPercent: ({ settings }: AutoPartsStore) => settings.gstPct,
}

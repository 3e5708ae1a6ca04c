import { filledRows } from '#core/receipts/receipt.ts'
import type { BillLayout } from '#editions/shopTemplate/papers/billPaper.ts'
import type { AutoPartsStore } from './kind.ts'

export const billLayout: BillLayout = {
  qrCaption: 'Warranty / wapsi ke liye ye bill sath layein.',
  rows: ({ settings }: AutoPartsStore, { site, salesman = '', tax }) => [
    ['Gari', site, 'offPage'],
    ['Salesman', salesman, 'offPage'],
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
  gstPercent: ({ settings }: AutoPartsStore) => settings.gstPct,
}

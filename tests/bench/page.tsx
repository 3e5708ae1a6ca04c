/*
 * Gives the benchmark its functions inside the browser: one puts a filled database in place as
 * this browser's shop, the other two time the drawing of a receipt and the making of a PDF from
 * fixed sample data. The timing functions are called by name in a string passed to page.evaluate,
 * so they have to hang on window under exactly these names.
 */
import { workerLink } from '#core/database/workerLink.ts'
import { receiptData } from '#core/receipts/receipt.ts'
import { makePdf } from '#documents/pdf/makePdf.ts'
import { renderReceiptPicture } from '#documents/picture/renderReceiptPicture.ts'

/** Takes a database file from the given address as this browser's shop, with somebody signed in. */
async function fill(address: string): Promise<string | undefined> {
  const worker = new Worker(new URL('../../web/database.worker.ts', import.meta.url), { type: 'module' })
  const link = workerLink(worker, [])
  const problem = await link.restoreFile(new Uint8Array(await (await fetch(address)).arrayBuffer()))
  const signedIn = { lan_session_uid: 'bench', lan_session_email: 'bench@example.com', data_owner: 'bench' }
  // Comes after the restore, so that these values land in the restored database.
  await link.run('setPreferences', [
    { ...signedIn, ui_animations: false, allow_negative_stock: true, needs_restore_reconcile: null },
  ])
  await link.close()
  // lets go of the files: only one page may have them
  worker.terminate()
  // A problem is handed back only after the worker has ended, and it is not thrown, so the caller
  // has to look at the result.
  return problem
}

/**
 * The figures agree: 25 lines of 940 make the 23,500 of the sub total, the total and the QR text.
 * Change them together.
 */
const bill = receiptData({
  kind: 'invoice',
  businessType: 'general',
  shopName: 'Rehmat Super Store',
  tagline: 'General Store',
  address: 'Gulshan Market, Multan',
  phone: '0300-0001234',
  title: 'SALE INVOICE',
  subtitle: '',
  billNo: 'A1B-00418',
  date: Date.now(),
  customerName: 'Haji Saleem',
  customerPhone: '',
  paymentMethod: 'Cash',
  metaRows: [['Bill No', 'A1B-00418']],
  items: Array.from({ length: 25 }, (_, place) => ({
    name: `Chai Patti ${place}`,
    qtyText: '2',
    rateText: '470',
    amountText: '940',
    tags: [],
    subText: 'چائے پتی',
  })),
  summaryRows: [['Sub Total', '23,500']],
  totalLabel: 'TOTAL',
  total: 23_500,
  currency: 'Rs',
  qrData: 'TALLIVO|BILL|A1B-00418|23500|20260214',
  qrTitle: '',
  qrCaption: '',
  barcodeText: 'A1B-00418',
  stamp: 'PAID',
  settled: true,
})

const report = {
  title: 'Rehmat Super Store',
  lines: ['Sales'],
  tables: [
    {
      columns: ['Bill', 'Date', 'Customer', 'Total'].map((label) => ({ label })),
      rows: Array.from({ length: 2_000 }, (_, row) => [`A1B-${row}`, '14/02/26', 'Haji Saleem', '1150.00']),
    },
  ],
  accent: '#1B3F94',
  summary: [],
}

/** The middle of several times; the first one, which loads what is needed, does not count. */
async function timed(work: () => Promise<unknown>): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < 6; round++) {
    const start = performance.now()
    await work()
    if (round > 0) times.push(performance.now() - start)
  }
  // Six rounds leave five times, so index 2 has two on either side. Another number of rounds needs
  // another index.
  return times.sort((a, b) => a - b)[2]
}

Object.assign(window, {
  fill,
  receiptPicture: () => timed(() => renderReceiptPicture(bill, 'thermal80', true)),
  reportPdf: () => timed(() => makePdf('Sales', 'report', report)),
})

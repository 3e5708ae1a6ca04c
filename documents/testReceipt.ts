/*
 * Builds one fixed receipt for tests, with as many item lines as asked for and any field replaced
 * on demand.
 */
import { linesBlock, type ReceiptData, receiptData } from '#core/receipts/receipt.ts'

/** For tests: a bill of a general store with Urdu names, a discount and udhaar. */
export function testReceipt(lines: number, changed: Partial<ReceiptData> = {}): ReceiptData {
  // The sums do not follow the number of lines; they fit 25 of them. Each line is 3 × 340 = 1,020,
  // so 25 make 25,500, less 15 is 25,485, and less the 2,000 paid leaves 23,485 due. Every fifth
  // line, from the first on, has a tag. The changes are spread last and replace whole fields: a
  // new items list takes the place of all lines.
  return receiptData({
    kind: 'invoice',
    businessType: 'general',
    shopName: 'Rehmat Super Store',
    tagline: 'General Store',
    address: 'Gulshan Market, Multan',
    phone: '0300-0005678',
    title: 'SALE INVOICE',
    subtitle: 'Cash Memo',
    billNo: 'A1B-00421',
    date: new Date(2026, 1, 14, 19, 5).getTime(),
    customerName: 'Haji Saleem',
    customerPhone: '0300-0001234',
    paymentMethod: 'Udhaar',
    metaRows: [
      ['Bill No', '#A1B-00421'],
      ['Customer', 'Haji Saleem'],
    ],
    items: Array.from({ length: lines }, (_, place) => ({
      name: `Basmati Chawal ${place + 1}`,
      subText: 'باسمتی چاول',
      qtyText: '3',
      rateText: '340',
      amountText: '1,020',
      tags: place % 5 === 0 ? ['MRP 360'] : [],
    })),
    summaryRows: [
      ['Sub Total', 'Rs 25,500'],
      ['Discount', '- Rs 15'],
    ],
    totalLabel: 'TOTAL',
    total: 25_485,
    currency: 'Rs',
    paidRows: [['Paid', 'Rs 2,000']],
    dueRow: ['UDHAAR (BAQI)', 'Rs 23,485'],
    blocks: [linesBlock('Wapsi / tabdeeli', '3 din ke andar, is bill ke saath.')],
    qrData: 'TALLIVO|BILL|A1B-00421|25485|20260214',
    qrTitle: 'Bill check karein',
    qrCaption: 'QR scan karein ya counter par bill number batayein.',
    barcodeText: 'A1B-00421',
    stamp: 'UDHAAR',
    settled: false,
    ...changed,
  })
}

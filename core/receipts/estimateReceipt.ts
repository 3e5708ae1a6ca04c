import { formatDate } from '../formats/dates.ts'
import { exactText, quantityText, rateText } from '../formats/numberText.ts'
import { roundMoney } from '../formats/rounding.ts'
import { type Estimate, estimateSubtotal, estimateTotal } from '../sales/estimates/estimate.ts'
import { linesBlock, moneyText, type ReceiptData, receiptData } from './receipt.ts'
import { customerLines, type ReceiptShop, receiptHeader } from './receiptHeader.ts'
import { receiptQrPayload } from './receiptQrPayload.ts'
import type { ItemNote } from './saleInvoiceReceipt.ts'

/** The slip of a quotation. */
export function estimateReceipt(
  shop: ReceiptShop,
  estimate: Estimate,
  noteOf: (productUid: string) => ItemNote | undefined,
): ReceiptData {
  const money = (amount: number) => moneyText(shop.currency, amount, { exact: true })
  const { customerRows, ...customer } = customerLines({
    customerName: estimate.customer,
    customerPhone: estimate.phone,
  })
  const number = `E-${estimate.no}`
  const isBilled = estimate.billNo !== ''
  const total = roundMoney(estimateTotal(estimate))
  const remarks = estimate.remarks.trim()
  return receiptData({
    ...receiptHeader(shop),
    kind: 'invoice',
    title: 'ESTIMATE',
    page: 'quotation',
    subtitle: 'Quotation (bill nahi)',
    billNo: number,
    date: estimate.at,
    ...customer,
    paymentMethod: '',
    metaRows: [['Estimate No', number], ['Tareekh', formatDate(estimate.at, 'dd/MM/yyyy')], ...customerRows],
    items: estimate.lines.map((line) => {
      const amount = roundMoney(line.q * line.r)
      return {
        name: line.n,
        qtyText: quantityText(line.q),
        rateText: rateText(line.r),
        amountText: exactText(amount),
        tags: noteOf(line.u)?.tags ?? [],
        subText: noteOf(line.u)?.subText ?? '',
      }
    }),
    summaryRows: [
      ['Sub Total', money(estimateSubtotal(estimate))],
      ...(estimate.discount > 0 ? [['Discount', `- ${money(estimate.discount)}`] as const] : []),
      ...estimate.charges.map(({ n, a }) => [`(+) ${n}`, money(a)] as const),
      ...(estimate.gst > 0 ? [['(+) GST / Tax', money(estimate.gst)] as const] : []),
    ],
    totalLabel: 'ESTIMATE TOTAL',
    total,
    exact: true,
    blocks: [
      ...(remarks ? [linesBlock('Note', remarks)] : []),
      linesBlock('Zaroori', 'Ye bill nahi, sirf qeemat ka andaza hai.', 'Qeemat aur stock badal sakte hain.'),
    ],
    qrData: receiptQrPayload('EST', estimate.no, total),
    qrTitle: 'Estimate',
    qrCaption: 'Counter par estimate number batayein.',
    barcodeText: `E${estimate.no}`,
    stamp: isBilled ? `BILL #${estimate.billNo}` : 'ESTIMATE',
    settled: isBilled,
  })
}

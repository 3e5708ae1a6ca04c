import { formatDate } from '../formats/dates.ts'
import { showsAsZero } from '../formats/tolerances.ts'
import { filledRows, linesBlock, moneyText, type ReceiptData, receiptData } from './receipt.ts'
import { type ReceiptShop, receiptDateTime, receiptHeader } from './receiptHeader.ts'
import { receiptQrPayload } from './receiptQrPayload.ts'

interface UdhaarPayment {
  customerName: string
  customerPhone: string
  amount: number
  /** what the customer owed before */
  balanceBefore: number
}

/** The receipt for udhaar that a customer has paid. */
export function udhaarPaymentReceipt(shop: ReceiptShop, payment: UdhaarPayment, now = Date.now()): ReceiptData {
  const money = (amount: number) => moneyText(shop.currency, amount)
  const number = `RCV-${formatDate(now, 'MMddHHmm')}`
  const left = Math.max(payment.balanceBefore - payment.amount, 0)
  // a rest of paisas reads as 0, and nobody asks for it
  const isCleared = showsAsZero(left)
  return receiptData({
    ...receiptHeader(shop),
    kind: 'receipt',
    title: 'UDHAAR WASOOLI',
    subtitle: 'Payment Receipt',
    billNo: number,
    date: now,
    customerName: payment.customerName,
    customerPhone: payment.customerPhone,
    paymentMethod: 'Cash',
    metaRows: filledRows([
      ['Receipt No', `#${number}`],
      ['Tareekh', formatDate(now, receiptDateTime)],
      ['Customer', payment.customerName],
      ['Mobile', payment.customerPhone],
    ]),
    summaryRows: [['Pichla baqi', money(payment.balanceBefore)]],
    totalLabel: 'WASOOL',
    total: payment.amount,
    dueRow: ['BAQI UDHAAR', money(left)],
    blocks: [
      linesBlock('Shukriya', isCleared ? 'Aap ka khata clear ho gaya!' : `Baqi ${money(left)} jald ada farma dein.`),
    ],
    qrData: receiptQrPayload('RCV', number, payment.amount, new Date(now)),
    qrTitle: 'Receipt check karein',
    qrCaption: 'Apna khata dekhne ke liye QR scan karein.',
    barcodeText: number,
    stamp: isCleared ? 'CLEAR' : `BAQI ${money(left)}`,
    settled: isCleared,
  })
}

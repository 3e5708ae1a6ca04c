import { formatDate } from '../formats/dates.ts'
import { showsAsZero } from '../formats/tolerances.ts'
import type { Buyer } from '../khata/customerNamed.ts'
import { wayText } from '../khata/partyPayment.ts'
import { linesBlock, moneyText, type ReceiptData, receiptData } from './receipt.ts'
import { customerLines, type ReceiptShop, receiptDateTime, receiptHeader } from './receiptHeader.ts'
import { receiptQrPayload } from './receiptQrPayload.ts'

interface UdhaarPayment extends Buyer {
  /** below 0 it was paid back to him */
  amount: number
  /** what the customer owed before */
  balanceBefore: number
  method: string
}

/** The receipt for udhaar that a customer has paid, or for an advance that he got back. */
export function udhaarPaymentReceipt(shop: ReceiptShop, payment: UdhaarPayment, now = Date.now()): ReceiptData {
  const money = (amount: number) => moneyText(shop.currency, amount, { exact: true })
  const { customerRows, ...customer } = customerLines(payment)
  const number = `RCV-${formatDate(now, 'MMddHHmm')}`
  const after = payment.balanceBefore - payment.amount
  const left = Math.max(after, 0)
  const advance = showsAsZero(after) ? 0 : Math.max(-after, 0)
  const isBack = payment.amount < 0
  const cleared = advance > 0 ? `Aap ka advance: ${money(advance)}` : 'Aap ka khata clear ho gaya!'
  // nobody asks for a rest of paisas
  const isCleared = showsAsZero(left)
  return receiptData({
    ...receiptHeader(shop),
    kind: 'receipt',
    title: isBack ? 'PAISE WAPAS' : 'UDHAAR WASOOLI',
    subtitle: 'Payment Receipt',
    billNo: number,
    date: now,
    ...customer,
    paymentMethod: wayText(payment) || 'Cash',
    metaRows: [['Receipt No', `#${number}`], ['Tareekh', formatDate(now, receiptDateTime)], ...customerRows],
    summaryRows: [
      [payment.balanceBefore < 0 ? 'Pichla advance' : 'Pichla baqi', money(Math.abs(payment.balanceBefore))],
    ],
    totalLabel: isBack ? 'WAPAS DIYE' : 'WASOOL',
    total: Math.abs(payment.amount),
    exact: true,
    dueRow: ['BAQI UDHAAR', money(left)],
    blocks: [linesBlock('Shukriya', isCleared ? cleared : `Baqi ${money(left)} jald ada farma dein.`)],
    qrData: receiptQrPayload('RCV', number, Math.abs(payment.amount), new Date(now)),
    qrTitle: 'Receipt check karein',
    qrCaption: 'Apna khata dekhne ke liye QR scan karein.',
    barcodeText: number,
    stamp: isCleared ? 'CLEAR' : `BAQI ${money(left)}`,
    settled: isCleared,
  })
}

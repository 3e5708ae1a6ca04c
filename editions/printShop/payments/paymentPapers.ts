/*
 * Builds what a customer receives for a payment: the receipt, and the message that can go with it.
 * The receipt looks for the balance in the payment's own statement row, whereas the message states
 * the present balance, so the two can differ once later entries exist. Both take the method's
 * wording from methodText.
 */
import { isDue } from '#core/formats/tolerances.ts'
import { linesBlock, moneyText, type ReceiptData } from '#core/receipts/receipt.ts'
import { clearText, paymentReceipt } from '#editions/shared/ledger/partyPapers.ts'
import { money } from '#kit/formats/money.ts'
import { customers } from '../khata/customer.ts'
import { plainLetterhead } from '../khata/khataPapers.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { methodText, type PaymentMethod, type PrintPayment } from './payment.ts'

const methodPictures: Partial<Record<PaymentMethod, string>> = { jc: 'assets/banks/JC.png', ep: 'assets/banks/EP.png' }

/** Shows the customer's balance as this payment left it, also where the receipt is given once more. */
export function customerPaymentReceipt(khata: PrintKhata, payment: PrintPayment): ReceiptData {
  const letterhead = plainLetterhead(khata)
  const { name = '', phone = '' } = khata.get(customers, payment.cust) ?? {}
  const row = khata.statementRows(payment.cust).find(({ key }) => key === payment.uid)
  // The present balance stands in where the statement has no row for this payment. A row with
  // balance 0 is kept, as ?? replaces nothing but null and undefined.
  const balance = row?.balance ?? khata.balance(payment.cust)
  const method = methodText(payment)
  const thanks = isDue(balance)
    ? `Baqi ${moneyText(letterhead.currency, balance)} jald ada farma dein.`
    : clearText(letterhead.currency, balance, 'Aap ka khata clear hai!')
  // Keys after the shared receipt overwrite its own. For a payback the condition is false and
  // spreads nothing, so the subtitle is left as paymentReceipt made it.
  return {
    ...paymentReceipt(letterhead, {
      ...payment,
      qrKind: 'XKRCV',
      name,
      balance,
      method,
      reference: ['Ref / TID', payment.ref],
    }),
    ...(payment.amount > 0 && { subtitle: 'Payment Receipt' }),
    customerPhone: phone,
    badgeImage: methodPictures[payment.method],
    badgeText: method,
    blocks: [linesBlock('Shukriya', thanks)],
    qrCaption: 'Apna khata dekhne ke liye shop par rabta karein.',
  }
}

export function paymentThanksText(khata: PrintKhata, payment: PrintPayment): string {
  // The sign picks the wording and the amount is shown without it: -500 reads as an advance of
  // 500.
  const balance = khata.balance(payment.cust)
  return [
    `Assalam o Alaikum ${khata.customerName(payment.cust)},`,
    payment.amount < 0
      ? `${khata.letterhead.shopName} ne aap ke advance se *${money(-payment.amount)}* (${methodText(payment)}) wapas diye.`
      : `${khata.letterhead.shopName} ko aap ki payment *${money(payment.amount)}* (${methodText(payment)}) mil gayi.`,
    `${balance < 0 ? 'Advance baqi' : 'Baqi'}: *${money(Math.abs(balance))}*`,
    'Shukriya!',
  ].join('\n')
}

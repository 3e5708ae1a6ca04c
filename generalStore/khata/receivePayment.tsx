import { systemSource } from '#core/database/source.ts'
import { amountText } from '#core/formats/numberText.ts'
import { isDue, isPositive } from '#core/formats/tolerances.ts'
import type { Customer } from '#core/khata/party.ts'
import { totalText } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { backWays, openPaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { type NextStep, showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import { money } from '#kit/formats/money.ts'
import { khataWay } from '../closing/PaymentWay.tsx'
import { paymentReceipt, printPaymentReceipt, sendPaymentReceipt } from './paymentReceipt.ts'

/** Udhaar wasooli: takes a customer's payment, or gives back what he had paid in advance, and offers its receipt. */
export async function receivePayment(shop: ShopController, customer: Customer): Promise<void> {
  const balanceBefore = customer.balanceToGet
  const hasAdvance = isDue(-balanceBefore)
  const uid = systemSource.newUid()
  const title = hasAdvance ? 'Len den' : 'Udhaar wasool karein'
  const subtitle = `${customer.name} • ${hasAdvance ? 'advance' : 'due'} ${money(Math.abs(balanceBefore), { decimals: 2 })}`
  const payment = await openPaymentSheet({
    ...khataWay(balanceBefore, isPositive(balanceBefore)),
    title,
    subtitle,
    due: balanceBefore,
    back: backWays.cust,
    texts: { amount: hasAdvance ? 'Raqam' : 'Amount received', note: 'Note (optional)' },
    save: ({ amount, method, note }) =>
      shop.db.receiveCustomerPayment({ uid, customerId: customer.id, amount, method, note }),
  })
  if (!payment) return
  const { amount, method } = payment
  if (method === 'loss') return shop.ports.notice(`Maaf kiye: ${money(amount, { decimals: 2 })}`)
  const receipt = paymentReceipt(shop, customer, { amount, balanceBefore, method })
  const next: NextStep[] = [
    { label: 'Print', icon: 'printer', keys: 'Ctrl+P', run: () => printPaymentReceipt(shop, receipt) },
    { label: 'Bhejein', icon: 'whatsapp', run: () => sendPaymentReceipt(shop, receipt) },
  ]
  if (amount < 0) showFeedbackAnimation({ kind: 'moneySent', title: 'Wapas diye', detail: totalText(receipt), next })
  else
    showFeedbackAnimation({
      kind: 'udhaarReturned',
      title: 'Udhaar wapas mila!',
      detail: totalText(receipt),
      note: `Baqi: ${shop.prefs.currencySymbol} ${amountText(Math.max(balanceBefore - amount, 0))}`,
      next,
    })
}

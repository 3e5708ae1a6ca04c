/*
 * Takes a payment on a customer's khata, or gives back his advance, in one run: payment sheet,
 * saving, message, receipt. The balance is read once at the start and used for the sheet, the
 * receipt and the remaining amount, so these agree with each other. Closing the sheet without a
 * payment ends the run before any message.
 */
import { systemSource } from '#core/database/source.ts'
import { amountText } from '#core/formats/numberText.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { Customer } from '#core/khata/party.ts'
import { totalText } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { backWays, openPaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { money } from '#kit/formats/money.ts'
import { khataWay } from '../closing/PaymentWay.tsx'
import { handOutPaymentReceipt, paymentReceipt } from './paymentReceipt.ts'

/** Udhaar wasooli: takes a customer's payment, or gives back what he had paid in advance, and offers its receipt. */
export async function receivePayment(shop: ShopController, customer: Customer): Promise<void> {
  const balanceBefore = customer.balanceToGet
  // A negative balance is an advance: -300 asks isDue about 300. The tolerance check stands in for
  // a plain comparison with zero.
  const hasAdvance = isDue(-balanceBefore)
  // Made before the sheet opens, so saving again from the same sheet sends the same uid and not a
  // second one.
  const uid = systemSource.newUid()
  const title = hasAdvance ? 'Len den' : 'Udhaar wasool karein'
  const subtitle = `${customer.name} • ${hasAdvance ? 'advance' : 'due'} ${money(Math.abs(balanceBefore), { decimals: 2 })}`
  const payment = await openPaymentSheet({
    ...khataWay(balanceBefore),
    title,
    subtitle,
    due: balanceBefore,
    back: backWays.cust,
    texts: { amount: hasAdvance ? 'Raqam' : 'Amount received', note: 'Note (optional)' },
    save: ({ amount, date: at, method, note }) =>
      shop.db.receiveCustomerPayment({ uid, customerId: customer.id, amount, at, method, note }),
  })
  if (!payment) return
  const { amount, method, at } = payment
  const receipt = paymentReceipt(shop, customer, { amount, balanceBefore, method, at })
  // A negative amount was paid out, so the sign is turned for the message: -200 reads as 200.
  if (amount < 0) shop.ports.notice(`Wapas diye: ${money(-amount, { decimals: 2 })}`)
  else {
    // The remaining amount in the feedback stops at 0: 700 paid on 500 shows 0 and not -200, as
    // the extra is an advance and no debt.
    shop.ports.notice(`Payment received: ${money(amount, { decimals: 2 })}`)
    shop.ports.feedback({
      kind: 'udhaarReturned',
      title: 'Udhaar wapas mila!',
      detail: totalText(receipt),
      note: `Baqi: ${shop.prefs.currencySymbol} ${amountText(Math.max(balanceBefore - amount, 0))}`,
    })
  }
  // Reached in both directions, and after saving, so declining the receipt cannot undo the
  // payment.
  await handOutPaymentReceipt(shop, receipt)
}

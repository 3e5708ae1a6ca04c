/*
 * Handles a payment picked from a customer's khata: its receipt can be printed or sent again, or
 * the payment can be deleted after a confirmation. The sign of the amount runs through both
 * functions: a negative amount is money given back, which changes the wording but not the path.
 */
import { accepted } from '#core/database/refusal.ts'
import type { KhataEntry } from '#core/khata/khata.ts'
import type { Customer } from '#core/khata/party.ts'
import type { CustomerPayment } from '#core/khata/partyPayment.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { paymentReceipt, printPaymentReceipt, sendPaymentReceipt } from './paymentReceipt.ts'

/** What can be done with a payment in a customer's khata: its receipt again, or taking it back. */
export async function openPayment(shop: ShopController, customer: Customer, entry: KhataEntry): Promise<void> {
  const payment = entry.customerPayment
  // Entries without a payment, such as bills, have nothing to offer here, so the tap does nothing.
  if (!payment) return
  const chosen = await chooseOption({
    title: entry.title,
    subtitle: `${dateText(payment.at)} • ${money(payment.amount, { decimals: 2 })}`,
    options: [
      { key: 'print', label: 'Receipt print karein', icon: 'printer' },
      { key: 'send', label: 'Receipt bhejein', icon: 'whatsapp' },
      {
        key: 'delete',
        label: `${payment.amount < 0 ? 'Wapsi' : 'Wasooli'} delete karein`,
        icon: 'delete',
        danger: true,
      },
    ],
  })
  // Leaves before the receipt steps, which are for print and send.
  if (chosen === 'delete') return deletePayment(shop, payment)
  // The entry's balance is the one after the payment, so adding the amount gives what was owed
  // before. With 300 left after a payment of 200, it was 500. With 0 left after giving back 200,
  // the amount is -200 and the balance before was -200, an advance.
  const balanceBefore = entry.balance + payment.amount
  const { amount, method, at } = payment
  // A function, so the receipt is built for a choice that needs it and not when the dialog is
  // dismissed.
  const receipt = () => paymentReceipt(shop, customer, { amount, balanceBefore, method, at })
  if (chosen === 'print') await printPaymentReceipt(shop, receipt())
  if (chosen === 'send') await sendPaymentReceipt(shop, receipt())
}

/** Takes back a payment that was entered by mistake: it is owed again. */
export async function deletePayment(shop: ShopController, payment: CustomerPayment): Promise<void> {
  const { uid, at, amount } = payment
  // The wording says what deleting will do: a deleted payment is added to the udhaar again, while
  // deleted money back becomes the customer's advance again. The question shows the amount without
  // its sign, because the word already tells the direction.
  const what = amount < 0 ? 'wapsi' : 'wasooli'
  const then = amount < 0 ? 'customer ka advance ban jayegi' : 'udhaar mein jud jayegi'
  const wanted = await confirm({
    title: `${what[0].toUpperCase()}${what.slice(1)} delete karein?`,
    text:
      `${dateText(at)} ki ${money(Math.abs(amount), { decimals: 2 })} ${what} galat thi? ` +
      `Delete karne se ye raqam dobara ${then}.`,
    yes: 'Delete',
    danger: true,
  })
  // Nothing is touched unless the user confirms.
  if (wanted) accepted(await shop.db.deleteCustomerPayment(uid))
}

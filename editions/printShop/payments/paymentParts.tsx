/*
 * Shows payments on screen: the choice of method, the content of a list row, and the menu of a
 * single payment. The menu waits for one choice and then sends the receipt, opens the order or the
 * customer, or deletes the payment. Labels come from the same tables that the receipts use, so a
 * method reads alike in both.
 */
import { dotted } from '#core/formats/texts.ts'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { MethodLogo } from '#kit/icons/MethodLogo.tsx'
import { chooseOption, type Option } from '#kit/overlays/chooseOption.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { openCustomer, openOrder } from '../pages.tsx'
import { choicesOf, deleteRecord } from '../recordForms.ts'
import { methodLabels, methodText, type PaymentMethod, type PrintPayment, payments } from './payment.ts'
import { customerPaymentReceipt } from './paymentPapers.ts'

export const methodChoices = choicesOf(methodLabels).map((choice) => ({
  ...choice,
  picture: <MethodLogo method={choice.value} size={20} />,
}))

export function PaymentMethodPicker(choice: { value: PaymentMethod; onChange: (method: PaymentMethod) => void }) {
  return <Chips label="Tareeqa" choices={methodChoices} {...choice} />
}

/** What stands side by side in a list's row. */
export function PrintPaymentTile({ payment, customerName }: { payment: PrintPayment; customerName?: string }) {
  // With a customer's name, the name is the title and the method moves to the second line. Without
  // one the method is the title, and the second line leaves it out.
  const { method, date, ref, note, amount } = payment
  return (
    <>
      <MethodLogo method={method} size={32} />
      <TwoLineText
        wrapsSub
        title={customerName ?? methodText(payment)}
        sub={dotted(dateTimeText(date), customerName && methodText(payment), ref && `Ref ${ref}`, note)}
      />
      <Text size="heading" tone={amount < 0 ? 'danger' : 'success'}>
        <Money amount={amount} />
      </Text>
    </>
  )
}

export async function showPaymentMenu(khata: PrintKhata, payment: PrintPayment): Promise<void> {
  const amount = money(payment.amount)
  const options: Option[] = [
    { key: 'raseed', label: 'Raseed bhejein', icon: 'whatsapp' },
    { key: 'ord', label: 'Order dekhein', icon: 'jobs' },
    { key: 'cust', label: 'Customer ka khata', icon: 'customers' },
    { key: 'del', label: 'Payment delete', icon: 'delete', danger: true },
  ]
  // A payment on account has an empty ord, so the entry that opens the order is dropped for it.
  const chosen = await chooseOption({
    title: dotted(amount, methodText(payment)),
    options: options.filter(({ key }) => key !== 'ord' || payment.ord),
  })
  if (chosen === 'raseed') {
    // The receipt searches the statement for this payment. Before the khata has loaded the row
    // could be missing, and the receipt would fall back to another balance.
    await khata.shop.until(() => khata.loaded)
    await sendPaper(khata.shop, { receipt: customerPaymentReceipt(khata, payment) })
  }
  if (chosen === 'ord') openOrder({ uid: payment.ord })
  if (chosen === 'cust') openCustomer({ uid: payment.cust })
  // Deleting undoes the payment's effect: 2,000 owed after paying 1,000 becomes 3,000 again, and a
  // deleted payback returns to the customer's advance.
  const change = payment.amount < 0 ? 'Customer ka advance phir jama ho jaye ga.' : 'Customer ka baqi barh jaye ga.'
  const text = `${amount} ki payment hata di jaye gi. ${change}`
  if (chosen === 'del') await deleteRecord(khata, payments, payment.uid, { title: 'Payment delete?', text })
}

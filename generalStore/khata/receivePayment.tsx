import { refusalOf } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { Customer } from '#core/khata/party.ts'
import { totalText } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { moneyIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { PaymentWay } from '../closing/PaymentWay.tsx'
import { handOutPaymentReceipt, paymentReceipt } from './paymentReceipt.ts'

/** Udhaar wasooli: takes a customer's payment and offers its receipt. */
export async function receivePayment(shop: ShopController, customer: Customer): Promise<void> {
  const balanceBefore = customer.balanceToGet
  const taken = await openForm({
    title: 'Udhaar wasool karein',
    subtitle: `${customer.name} • due ${money(balanceBefore, { decimals: 2 })}`,
    icon: 'cash_in',
    width: 420,
    values: {
      uid: systemSource.newUid(),
      amount: balanceBefore > 0 ? balanceBefore.toFixed(2) : '',
      method: 'cash',
      note: '',
    },
    fields: ({ values, set }) => (
      <>
        <NumberField
          label="Amount received"
          size="cash"
          prefix={shop.prefs.currencySymbol}
          value={values.amount}
          onChange={(amount) => set({ amount })}
        />
        <PaymentWay value={values.method} onChange={(method) => set({ method })} />
        <TextField label="Note (optional)" value={values.note} onChange={(note) => set({ note })} />
      </>
    ),
    save: async ({ amount, ...entry }) => {
      const received = moneyIn(amount)
      if (received <= 0) return 'Raqam likhein'
      return refusalOf(await shop.db.receiveCustomerPayment({ ...entry, customerId: customer.id, amount: received }))
    },
  })
  if (!taken) return
  const amount = roundMoney(Number(taken.amount))
  const receipt = paymentReceipt(shop, customer, { amount, balanceBefore })
  shop.ports.notice(`Payment received: ${money(amount, { decimals: 2 })}`)
  shop.ports.feedback({
    kind: 'udhaarReturned',
    title: 'Udhaar wapas mila!',
    detail: totalText(receipt),
    note: `Baqi: ${shop.prefs.currencySymbol} ${amountText(Math.max(balanceBefore - amount, 0))}`,
  })
  await handOutPaymentReceipt(shop, receipt)
}

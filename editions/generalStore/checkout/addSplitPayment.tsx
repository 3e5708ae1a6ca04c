import { roundMoney } from '#core/formats/rounding.ts'
import { changeCart } from '#core/sales/cart/cart.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { splitAccounts } from '#core/shop/shopSettings.ts'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { moneyIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'

/** Asks for a part of the bill that is paid into an account of the shop. */
export async function addSplitPayment(shop: ShopController, toPay: number): Promise<void> {
  const accounts = splitAccounts(settingsOf(shop))
  await openForm({
    title: 'Split payment',
    width: 420,
    values: { account: accounts[0], amount: toPay > 0 ? String(roundMoney(toPay)) : '' },
    saveLabel: 'OK',
    fields: ({ values, set }) => (
      <>
        <Chips
          label="Account"
          choices={textChoices(accounts)}
          value={values.account}
          onChange={(account) => set({ account })}
        />
        <NumberField label={`Raqam (${values.account})`} value={values.amount} onChange={(amount) => set({ amount })} />
      </>
    ),
    save: ({ account, amount }) => {
      const paid = moneyIn(amount)
      if (paid <= 0) return 'Raqam likhein.'
      changeCart(shop, { pays: [...shop.cart.pays, { n: account, a: paid }] })
      return undefined
    },
  })
}

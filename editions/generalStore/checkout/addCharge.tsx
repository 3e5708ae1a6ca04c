import { changeCart } from '#core/sales/cart/cart.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { moneyIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'

const storeCharges = ['Delivery', 'Packing', 'Labour', 'Fitting']

/** Asks for something that is charged besides the goods. */
export async function addCharge(shop: ShopController): Promise<void> {
  const names = traitsOf(shop).usualCharges ?? storeCharges
  await openForm({
    title: 'Charges',
    width: 420,
    values: { name: names[0], amount: '' },
    saveLabel: 'Add',
    fields: ({ values, set }) => (
      <>
        <Chips label="Charges" choices={textChoices(names)} value={values.name} onChange={(name) => set({ name })} />
        <TextField label="Naam" isPrivate value={values.name} onChange={(name) => set({ name })} />
        <NumberField label="Raqam" autoFocus value={values.amount} onChange={(amount) => set({ amount })} />
      </>
    ),
    save: ({ name, amount }) => {
      const charged = moneyIn(amount)
      if (!name.trim()) return 'Naam likhein.'
      if (charged <= 0) return 'Raqam likhein.'
      changeCart(shop, { charges: [...shop.cart.charges, { n: name.trim(), a: charged }] })
      return undefined
    },
  })
}

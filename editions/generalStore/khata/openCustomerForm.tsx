/*
 * Opens one form for both adding and editing a customer. Saving trims the texts, checks name and
 * balance, and then either adds a record or updates the given one with the difference in balance.
 * A problem comes back from save as a text, success as undefined. After an addition the same form
 * is offered again, so several customers can be entered in a row; an edit ends there.
 */
import { accepted } from '#core/database/refusal.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { trimmed } from '#core/formats/texts.ts'
import { type Customer, customers } from '#core/khata/party.ts'
import { namesakeOf } from '#core/khata/partyCalled.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { BalanceField } from '#kit/fields/BalanceField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'

/** Adds a customer, or changes the given one. */
export async function openCustomerForm(shop: ShopController, customer?: Customer): Promise<void> {
  const { name, phone, address } = customer ?? customers.make({})
  // This text is also the baseline for the change in balance. Save subtracts the shown number and
  // not the stored one, so a balance of 100.004 shown as 100.00 and left untouched gives a change
  // of 0.
  const shown = customer ? customer.balanceToGet.toFixed(2) : ''
  await openForm({
    title: customer ? 'Edit Customer' : 'Add Customer',
    icon: 'customers',
    values: { name, phone, address, balance: shown },
    fields: ({ values, set }) => (
      <>
        <TextField label="Name" required isPrivate value={values.name} onChange={(name) => set({ name })} />
        <TextField label="Phone" keys="tel" isPrivate value={values.phone} onChange={(phone) => set({ phone })} />
        <TextField label="Address" value={values.address} onChange={(address) => set({ address })} />
        <BalanceField
          label={customer ? 'Balance to get' : 'Opening balance (udhaar)'}
          owed="Lena hai"
          value={values.balance}
          onChange={(balance) => set({ balance })}
        />
      </>
    ),
    save: async ({ balance, ...texts }) => {
      const typed = trimmed(texts)
      // Checked after trimming, so a name made of spaces is refused too.
      if (!typed.name) return 'Name likhein'
      // a bill finds its customer by the name: two of one name would get each other's udhaar
      if (namesakeOf(shop.customers.rows, typed.name, customer)) {
        return 'Is naam ka customer pehle se hai. Naam ke saath pehchan likhein, jaise gali ya kaam.'
      }
      // An emptied field counts as 0: clearing a shown 500.00 stores a change of -500. Changing it
      // to 450 stores -50. Text that is no number gives undefined, which is refused below and is
      // not taken for 0.
      const amount = balance ? typedNumber(balance) : 0
      if (amount === undefined) return 'Balance sirf number mein likhein'
      // only the change is stored, so that sales and payments made while the form was open are kept
      const saved = customer
        ? accepted(await shop.db.updateCustomer(customer.id, typed, roundMoney(amount - Number(shown))))
        : accepted(await shop.db.addCustomer({ ...typed, balanceToGet: roundMoney(amount) }))
      // An update can find no customer when he was deleted while the form was open.
      return saved ? undefined : 'Ye customer ab list mein nahi.'
    },
    next: customer ? undefined : () => openCustomerForm(shop),
  })
}

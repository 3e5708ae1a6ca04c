import { accepted } from '#core/database/refusal.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { Customer } from '#core/khata/party.ts'
import { namesakeOf } from '#core/khata/partyCalled.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { BalanceField } from '#kit/fields/BalanceField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'

/** Adds a customer, or changes the given one. */
export async function openCustomerForm(shop: ShopController, customer?: Customer): Promise<void> {
  const balance = customer ? customer.balanceToGet.toFixed(2) : ''
  await openForm({
    title: customer ? 'Edit Customer' : 'Add Customer',
    icon: 'customers',
    values: { name: customer?.name ?? '', phone: customer?.phone ?? '', address: customer?.address ?? '', balance },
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
    save: async (values) => {
      const typed = { name: values.name.trim(), phone: values.phone.trim(), address: values.address.trim() }
      if (!typed.name) return 'Name likhein'
      // a bill finds its customer by the name: two of one name would get each other's udhaar
      if (namesakeOf(shop.customers.rows, typed.name, customer)) {
        return 'Is naam ka customer pehle se hai. Naam ke saath pehchan likhein, jaise gali ya kaam.'
      }
      const amount = values.balance ? typedNumber(values.balance) : 0
      if (amount === undefined) return 'Balance sirf number mein likhein'
      // only the change is stored, so that sales and payments made while the form was open are kept
      const saved = customer
        ? accepted(await shop.db.updateCustomer(customer.id, typed, roundMoney(amount - Number(balance))))
        : accepted(await shop.db.addCustomer({ ...typed, balanceToGet: roundMoney(amount) }))
      return saved ? undefined : 'Ye customer ab list mein nahi.'
    },
    next: customer ? undefined : () => openCustomerForm(shop),
  })
}

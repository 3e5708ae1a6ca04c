/*
 * Lists the customers held in the shop's state and offers a form to add another. Saving goes
 * through `shop.db`, not into the list directly; the screen reads its rows through `useShop`.
 */
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { TextField } from '../../kit/fields/TextField.tsx'
import { openForm } from '../../kit/overlays/openForm.tsx'

export function CustomersScreen() {
  const shop = useShopController()
  const customers = useShop((shop) => shop.customers)
  const add = () =>
    openForm({
      title: 'Naya customer',
      values: { name: '', phone: '' },
      fields: ({ values, set }) => (
        <>
          <TextField label="Name" value={values.name} onChange={(name) => set({ name })} />
          <TextField label="Phone" value={values.phone} onChange={(phone) => set({ phone })} />
        </>
      ),
      // The trimmed name is what must not be empty, so a name of spaces alone is answered with the
      // text and nothing is stored. The phone may stay empty.
      save: async ({ name, phone }) => {
        if (!name.trim()) return 'Name likhein'
        await shop.db.addCustomer({ name: name.trim(), phone: phone.trim() })
      },
    })
  return (
    <main>
      <h1>Customers</h1>
      <Button kind="primary" label="Naya customer" onPress={add} />
      <ul>
        {customers.rows.map((customer) => (
          <li key={customer.id}>
            {customer.name} {customer.phone}
          </li>
        ))}
      </ul>
    </main>
  )
}

/*
 * Fills and changes the shared cart through dialogs: choosing a size, editing a line, adding an
 * item that is not on the menu, and entering delivery details. What is typed lives in the form's
 * own values and reaches the cart only in `save`, so a dismissed dialog changes nothing. Where
 * `save` checks its input it returns the message for the user; the `void` calls return undefined,
 * which stands for success.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Stepper } from '#kit/buttons/Stepper.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { hasSizes, type MenuItem, menuItemSeparatePrice } from '../dishes/menuItem.ts'
import { lineName, type OrderLine } from '../orders/order.ts'
import { restaurantSettingsOf, withOthers } from '../settings/settings.ts'
import { addDishToCart, addToCart, changeCart, changeCartLine, orderCart } from './cart.ts'

/**
 * Limit for the quantity of a line, shared by the dialogs and setQuantity. The stepper in a cart
 * row is given no maximum, so there setQuantity applies it.
 */
export const mostQuantity = 999

/**
 * With a minimum of 1 the dialogs cannot bring a line to 0, so removal stays with setQuantity and
 * its confirmation.
 */
const QuantityStepper = ({ value, onChange }: { value: number; onChange: (quantity: number) => void }) => (
  <Stack row gap={12} align="center" justify="space-between">
    <Text>Qty</Text>
    <Stepper whole label="Qty" min={1} max={mostQuantity} value={value} onChange={onChange} />
  </Stack>
)

const NoteField = (field: Pick<TextFieldProps, 'value' | 'onChange' | 'autoFocus' | 'enter'>) => (
  <TextField label="Note (optional)" hint="Extra cheese, kam mirch…" {...field} />
)

/** A dish with sizes asks for the size first. */
export function pickDish(item: MenuItem): void {
  // Without sizes the dish goes straight in with the defaults of addDishToCart: no size, quantity
  // 1, no note.
  if (hasSizes(item)) pickSize(item)
  else addDishToCart(item)
}

/**
 * Call it only after hasSizes has said yes: `sizes[0]` is read without a check to preselect a
 * size.
 */
function pickSize(item: MenuItem): void {
  // The size's name is the value, because that name is what the price lookup and the cart line are
  // given.
  const choices = item.sizes.map(({ n, p }) => ({ value: n, label: `${n} • ${money(p)}` }))
  void openForm({
    title: item.name,
    subtitle: 'Size chunein',
    icon: 'food',
    width: 440,
    closesAtOnce: true,
    values: { size: item.sizes[0].n, note: '', quantity: 1 },
    fields: ({ values, set }) => (
      <>
        <Chips label="Size" autoFocus choices={choices} value={values.size} onChange={(size) => set({ size })} />
        <NoteField enter="skip" value={values.note} onChange={(note) => set({ note })} />
        <QuantityStepper value={values.quantity} onChange={(quantity) => set({ quantity })} />
      </>
    ),
    // The label follows the form: a size at 250 with quantity 3 shows the money for 750.
    saveLabel: ({ size, quantity }) => `Add • ${money(menuItemSeparatePrice(item, size).p * quantity)}`,
    // Trimmed because addToCart compares notes exactly: "spicy " and "spicy" would otherwise
    // become two lines of the same dish.
    save: ({ size, quantity, note }) => void addDishToCart(item, size, quantity, note.trim()),
  })
}

/** Begins with the note, or with the quantity where that was pressed. */
export const editCartLine = (line: OrderLine, ofQuantity = false): Promise<unknown> =>
  openForm({
    title: lineName(line),
    width: 400,
    values: { q: line.q, note: line.note },
    fields: ({ values, set }) => (
      <>
        <QuantityStepper value={values.q} onChange={(q) => set({ q })} />
        <NoteField autoFocus={!ofQuantity} value={values.note} onChange={(note) => set({ note })} />
      </>
    ),
    // Finds the line by id when saving, so other lines may have come or gone meanwhile. If this
    // one has left the cart, nothing matches and no line changes.
    save: ({ q, note }) => void changeCartLine(line.id, { q, note: note.trim() }),
  })

/**
 * The item is added with an empty `m`, by which CartLineRow recognises it as custom. Adding the
 * same name, price and station again raises the quantity of the existing line.
 */
export function addCustomItem(shop: ShopController): Promise<unknown> {
  const stations = withOthers(restaurantSettingsOf(shop).stations, ['Counter'])
  return openForm({
    title: 'Custom item',
    subtitle: 'Jo menu mein nahi hai',
    width: 420,
    saveLabel: 'Add',
    values: { name: '', price: '', quantity: '1', station: stations[0] },
    fields: ({ values, set }) => (
      <>
        <TextField label="Naam" value={values.name} onChange={(name) => set({ name })} />
        <NumberField label="Price (Rs)" value={values.price} onChange={(price) => set({ price })} />
        <NumberField whole label="Qty" value={values.quantity} onChange={(quantity) => set({ quantity })} />
        <Dropdown
          label="Station"
          choices={textChoices(stations)}
          value={values.station}
          onChange={(station) => set({ station })}
        />
      </>
    ),
    save: ({ name, price, quantity, station }) => {
      const q = numberIn(quantity)
      if (!name.trim()) return 'Naam likhein'
      // Compared with undefined rather than tested for truth, so a typed price of 0 is accepted.
      if (typedNumber(price) === undefined) return 'Price likhein'
      // This quantity is typed freely and not held in range by a stepper, so 0 and 1000 are
      // refused here, while 1 and 999 pass.
      if (q < 1 || q > mostQuantity) return `Qty 1 se ${mostQuantity} tak likhein`
      return void addToCart({ m: '', n: name.trim(), s: '', p: numberIn(price), c: 0, q, note: '', st: station })
    },
  })
}

/** False when the user gave up. */
export async function askDeliveryDetails(): Promise<boolean> {
  const { customer, phone, address } = orderCart.get()
  const answer = await openForm({
    title: 'Delivery details',
    icon: 'delivery',
    width: 440,
    values: { customer, phone, address },
    fields: ({ values, set }) => (
      <>
        <TextField label="Customer" value={values.customer} onChange={(customer) => set({ customer })} />
        <TextField label="Phone" keys="tel" required value={values.phone} onChange={(phone) => set({ phone })} />
        <TextField label="Address" required value={values.address} onChange={(address) => set({ address })} />
      </>
    ),
    save: (values) => {
      // Trimmed before the check, so a phone or address of spaces counts as missing. The
      // customer's name may stay empty.
      const details = { customer: values.customer.trim(), phone: values.phone.trim(), address: values.address.trim() }
      return details.phone && details.address ? void changeCart(details) : 'Phone aur address likhein'
    },
  })
  return answer !== undefined
}

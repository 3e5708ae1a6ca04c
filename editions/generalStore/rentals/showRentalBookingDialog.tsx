import { refusalOf } from '#core/database/refusal.ts'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { rentalDays } from '#core/rentals/rentalBooking.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'

type Booking = Record<'item' | 'customer' | 'phone' | 'rate' | 'deposit' | 'from' | 'to' | 'notes', string>

const daysOf = ({ from, to }: Booking) => rentalDays(dayStart(from), dayStart(to))
const totalOf = (booking: Booking) => roundMoney(numberIn(booking.rate) * daysOf(booking))

export async function showRentalBookingDialog(shop: ShopController): Promise<void> {
  const now = new Date()
  const from = dayKey(now.getTime())
  const to = dayKey(now.setDate(now.getDate() + 1))
  const items = [...new Set(shop.products.rows.filter((product) => product.isRental).map(({ name }) => name))]
  await openForm<Booking>({
    title: 'Nayi booking',
    icon: 'rental',
    values: { item: '', customer: '', phone: '', rate: '', deposit: '', from, to, notes: '' },
    fields: (form) => <Fields items={items} {...form} />,
    save: async (booking) => {
      const dailyRate = numberIn(booking.rate)
      const names = { itemName: booking.item.trim(), customerName: booking.customer.trim() }
      if (!names.itemName || !names.customerName || dailyRate <= 0) return 'Item, customer aur daily rate zaroori hain'
      const wanted = {
        ...names,
        dailyRate,
        phone: booking.phone.trim(),
        notes: booking.notes.trim(),
        securityDeposit: numberIn(booking.deposit),
        startDate: dayStart(booking.from),
        endDate: new Date(dayStart(booking.to)).setHours(23, 59),
        totalAmount: totalOf(booking),
      }
      return refusalOf(await shop.db.saveRental(wanted))
    },
  })
}

function Fields({ items, values, set }: FormState<Booking> & { items: string[] }) {
  const field = (key: keyof Booking) => ({ value: values[key], onChange: (text: string) => set({ [key]: text }) })
  return (
    <>
      <TextField label="Item name" required {...field('item')} />
      {items.length > 0 && <Chips label="Rental items" oneLine choices={textChoices(items)} {...field('item')} />}
      <Panes>
        <TextField label="Customer name" required {...field('customer')} />
        <TextField label="Phone" keys="tel" {...field('phone')} />
      </Panes>
      <Panes stackBelow={300}>
        <NumberField label="Daily rate" required {...field('rate')} />
        <NumberField label="Security deposit" {...field('deposit')} />
      </Panes>
      <Panes stackBelow={300}>
        <DateField
          label="Kab se"
          value={values.from}
          onChange={(from) => set({ from, ...(values.to < from && { to: from }) })}
        />
        <DateField
          label="Kab tak"
          help={`${daysOf(values)} day(s)`}
          value={values.to}
          onChange={(to) => set({ to, ...(to < values.from && { from: to }) })}
        />
      </Panes>
      <TextField label="Notes" {...field('notes')} />
      <KeyValueRow total label="Total:" value={amountText(totalOf(values), 2)} />
    </>
  )
}

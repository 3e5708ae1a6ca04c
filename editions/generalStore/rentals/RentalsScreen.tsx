import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { type RentalBooking, type RentalState, rentalState } from '#core/rentals/rentalBooking.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useToday } from '#shell/home/useToday.ts'
import { showRentalBookingDialog } from './showRentalBookingDialog.tsx'

const states = {
  ACTIVE: { label: 'Active', tone: 'info' },
  OVERDUE: { label: 'Overdue', tone: 'danger' },
  RETURNED: { label: 'Returned', tone: 'success' },
} as const

const stateChoices = (Object.keys(states) as RentalState[]).map((state) => ({
  value: state,
  label: states[state].label,
  keeps: (booking: RentalBooking) => rentalState(booking) === state,
}))

/** What is hired out, to whom and until when. */
export function RentalsScreen() {
  const shop = useShopController()
  const rentals = useShop((shop) => shop.rentals)
  // bookings become overdue at midnight
  useToday()
  const running = rentals.rows.filter((booking) => !booking.isReturned)
  const sum = (key: 'totalAmount' | 'securityDeposit') => sumOf(running, (booking) => booking[key])
  return (
    <ListPage
      title="Rental Booking"
      rows={rentals.loaded ? rentals.rows : undefined}
      rowKey={(booking) => booking.id}
      filters={[{ label: 'Halat', counted: true, choices: [{ value: 'all', label: 'Sab' }, ...stateChoices] }]}
      figures={() => (
        <Grid columns={[2, 2]}>
          <StatTile label="Active rentals value" value={<Money amount={sum('totalAmount')} />} />
          <StatTile label="Deposits held" value={<Money amount={sum('securityDeposit')} />} />
        </Grid>
      )}
      row={(booking) => <BookingRow booking={booking} />}
      rowHeight={104}
      add={{ label: 'Nayi booking', icon: 'add', run: () => showRentalBookingDialog(shop) }}
      empty={{ icon: 'rental', title: 'Abhi koi booking nahi' }}
    />
  )
}

function BookingRow({ booking }: { booking: RentalBooking }) {
  const shop = useShopController()
  const { id, itemName, customerName, phone, notes, isReturned } = booking
  const state = rentalState(booking)
  async function toggleReturned() {
    accepted(await shop.db.updateRental(id, { isReturned: !isReturned, returnDate: isReturned ? 0 : Date.now() }))
  }
  async function remove() {
    const wanted = await confirmDelete({ title: 'Delete booking?', text: itemName })
    if (wanted) accepted(await shop.db.deleteRental(id))
  }
  return (
    <Stack grow>
      <Panes shares={[2, 1]} stackBelow={620}>
        <Stack gap={0}>
          <Stack row gap={8}>
            <Text size="name" twoLines>
              {itemName}
            </Text>
            <Pill tone={states[state].tone}>{state}</Pill>
          </Stack>
          <Text size="small">{dotted(customerName, phone)}</Text>
          <Text size="label">
            {dateText(booking.startDate)} → {dateText(booking.endDate)}
          </Text>
          {notes && <Text size="label">{notes}</Text>}
          <Text size="small">
            <b>{money(booking.totalAmount)}</b> ({amountText(booking.dailyRate)}/day, deposit{' '}
            {amountText(booking.securityDeposit)})
          </Text>
        </Stack>
        <Stack row gap={8} justify="flex-end">
          <Button size="small" label={isReturned ? 'Undo' : 'Mark Returned'} onPress={toggleReturned} />
          <RemoveButton label="Delete" onPress={remove} />
        </Stack>
      </Panes>
    </Stack>
  )
}

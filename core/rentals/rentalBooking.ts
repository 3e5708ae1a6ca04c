import { decimal, flag, integer, text } from '../database/field.ts'
import { enqueue } from '../database/outbox.ts'
import { deleteRecord, enqueueEdit } from '../database/records.ts'
import { type RecordOf, recordTable } from '../database/recordTable.ts'
import type { Tx } from '../database/Tx.ts'

export const rentalBookings = recordTable(
  'rental_bookings',
  {
    customerName: text(),
    phone: text(),
    itemName: text(),
    startDate: integer(),
    endDate: integer(),
    dailyRate: decimal(),
    securityDeposit: decimal(),
    totalAmount: decimal(),
    isReturned: flag(),
    returnDate: integer(),
    notes: text(),
    uid: text(),
  },
  { entity: 'rental', autoincrement: true },
)

export type RentalBooking = RecordOf<typeof rentalBookings>

/** Adds a booking, or replaces the one with its id. */
export function saveRental(tx: Tx, booking: Partial<RentalBooking>): RentalBooking {
  const stored = tx.insert(rentalBookings, rentalBookings.make({ ...booking, uid: booking.uid || tx.newUid() }))
  enqueue(tx, 'UPSERT', 'rental', stored.uid, booking.uid ? undefined : { isNew: true })
  return stored
}

/** Changes a stored booking; nothing when it is gone. */
export function updateRental(
  tx: Tx,
  id: number,
  edited: Partial<Omit<RentalBooking, 'id' | 'uid'>>,
): RentalBooking | undefined {
  const stored = tx.get(rentalBookings, id)
  if (!stored) return undefined
  const uid = stored.uid || tx.newUid()
  const updated = tx.update(rentalBookings, id, { ...edited, uid })!
  enqueueEdit(tx, rentalBookings, stored, updated)
  return updated
}

export const deleteRental = (tx: Tx, id: number): void => deleteRecord(tx, rentalBookings, id)

export type RentalState = 'ACTIVE' | 'OVERDUE' | 'RETURNED'

export function rentalState({ isReturned, endDate }: RentalBooking, now = Date.now()): RentalState {
  if (isReturned) return 'RETURNED'
  return now > endDate ? 'OVERDUE' : 'ACTIVE'
}

/** The days that are paid for, between two midnights. Rounded, since a change of the clocks makes a day shorter. */
export const rentalDays = (firstDay: number, lastDay: number): number =>
  Math.max(1, Math.round((lastDay - firstDay) / 86_400_000))

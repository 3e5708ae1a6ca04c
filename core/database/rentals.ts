import { type RentalBooking, rentalBookings } from '../records/rentalBooking.ts'
import { deleteRecord } from './deleteRecord.ts'
import { enqueue } from './outbox.ts'
import type { Tx } from './Tx.ts'

/** Adds a booking, or replaces the one with its id. */
export function saveRental(tx: Tx, booking: Partial<RentalBooking>): RentalBooking {
  const stored = tx.insert(rentalBookings, rentalBookings.make({ ...booking, uid: booking.uid || tx.newUid() }))
  enqueue(tx, 'UPSERT', 'rental', stored.uid)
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
  const updated = tx.update(rentalBookings, id, { ...edited, uid })
  enqueue(tx, 'UPSERT', 'rental', uid)
  return updated
}

export const deleteRental = (tx: Tx, id: number): void => deleteRecord(tx, rentalBookings, id)

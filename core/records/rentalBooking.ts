import { decimal, flag, integer, text } from './field.ts'
import { type RecordOf, recordTable } from './recordTable.ts'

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
  { entity: 'rental' },
)

export type RentalBooking = RecordOf<typeof rentalBookings>

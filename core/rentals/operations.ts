import { deleteRental, saveRental, updateRental } from './rentalBooking.ts'

export const rentalOperations = {
  writes: { deleteRental, saveRental, updateRental },
}

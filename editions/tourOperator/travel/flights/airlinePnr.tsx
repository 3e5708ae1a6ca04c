import type { DocOf } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { displayDate } from '../../access/dates.ts'
import type { flightBookings } from '../lineDocuments/documentFamilies.ts'
import { labelled, spaced } from '../lineDocuments/rows.ts'

export type Booking = DocOf<typeof flightBookings>

type Journey = Pick<Booking, 'flight' | 'sector' | 'travel_date' | 'cabin' | 'passport_no'>

/** Only the airline's PNR stands here: the agency's own number must not pass for one on the invoice. */
export const bookingDetail = (
  { flight, sector, travel_date, cabin, passport_no }: Journey,
  airlinePnr: string,
): string =>
  dotted(
    spaced(flight, sector),
    displayDate(travel_date),
    labelled('PNR', airlinePnr),
    cabin,
    labelled('PP', passport_no),
  )

/** The seat is booked with the airline elsewhere, so its PNR often comes after the hold. */
export function showAirlinePnrDialog(shop: ShopController, booking: Booking) {
  return openForm({
    title: `Airline PNR — ${booking.lead_pax}`,
    subtitle: dotted(booking.pnr, booking.sector),
    width: 420,
    values: { pnr: '', flight: booking.flight },
    fields: ({ values, set }) => (
      <>
        <TextField
          label="Airline PNR"
          required
          capitals
          autoFocus
          value={values.pnr}
          onChange={(pnr) => set({ pnr })}
        />
        <TextField label="Flight No" capitals value={values.flight} onChange={(flight) => set({ flight })} />
      </>
    ),
    saved: '✅ PNR save ho gaya.',
    save: async (typed) => {
      const [pnr, flight] = [typed.pnr.trim(), typed.flight.trim()]
      if (!pnr) return 'PNR likhein.'
      const lines = booking.lines.map((line) => ({ ...line, detail: bookingDetail({ ...booking, flight }, pnr) }))
      // once it is issued, the customer and the receipts know it by its number
      const values = { pnr, flight, lines, ...(booking.status === 'Held' && { doc_no: pnr }) }
      return refusalOf(await agencyCalls(shop).saveDocument({ prefix: 'pnr_', values }, booking.uid))
    },
  })
}

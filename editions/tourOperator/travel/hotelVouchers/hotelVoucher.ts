import type { DocOf } from '#core/database/documents/docFamily.ts'
import { listOf, looseDecimal, looseInteger, looseText, oneOf } from '#core/database/field.ts'
import type { AgencyBooks } from '../../access/record.ts'
import { lineDocumentFamily } from '../lineDocuments/lineDocument.ts'
import { groupMembers } from '../pilgrims/pilgrim.ts'

const stayFields = {
  city: looseText('Makkah'),
  hotel_name: looseText(),
  view_type: looseText(),
  room_type: looseText('Sharing'),
  meal_plan: looseText('RO'),
  checkin_date: looseText(),
  checkout_date: looseText(),
  nights: looseInteger(),
  rooms: looseInteger(1),
  conf_no: looseText(),
  sup: looseText(),
  /** for one room and night, as typed */
  buy_rate: looseText(),
  sell_rate: looseText(),
  buy_cur: looseText('SAR'),
  sell_cur: looseText('SAR'),
  /** the exchange rates that the stay was priced at */
  buy_fx: looseDecimal(),
  sell_fx: looseDecimal(),
  /** of the whole stay */
  buy_pkr: looseDecimal(),
  sell_pkr: looseDecimal(),
}

const transportFields = {
  travel_date: looseText(),
  transporter: looseText(),
  type: looseText(),
  description: looseText(),
  /** rupees, as typed */
  buy: looseText(),
  sell: looseText(),
  sup: looseText(),
}

const flightFields = {
  flight: looseText(),
  sector: looseText(),
  departure: looseText(),
  arrival: looseText(),
  direction: oneOf('Departure', 'Arrival'),
}

/** The paper that pilgrims hand to their hotels. It also bills the customer, like every line document. */
export const hotelVouchers = lineDocumentFamily(
  'vch_',
  {
    voucher_no: looseText(),
    voucher_date: looseText(),
    family_head: looseText(),
    package_name: looseText(),
    special_instructions: looseText(),
    group_id: looseText(),
    pax_adults: looseInteger(),
    pax_children: looseInteger(),
    pax_infants: looseInteger(),
    beds: looseInteger(),
    pax_count: looseInteger(),
    pax_breakdown: looseText(),
    total_nights: looseInteger(),
    hotels: listOf(stayFields),
    transports: listOf(transportFields),
    flights: listOf(flightFields),
    /** in the printed QR code; it never changes */
    verify_token: looseText(),
  },
  ['voucher_no'],
)

export type HotelVoucher = DocOf<typeof hotelVouchers>

/** As typed; when nobody was typed, those of the linked group. */
export function paxFigures(books: AgencyBooks, voucher: Partial<HotelVoucher>) {
  let { pax_adults = 0, pax_children = 0, pax_infants = 0, beds = 0 } = voucher
  if (pax_adults + pax_children + pax_infants === 0) {
    const members = groupMembers(books, voucher.group_id ?? '')
    pax_children = members.filter(({ pax_type }) => pax_type === 'Child').length
    pax_infants = members.filter(({ pax_type }) => pax_type === 'Infant').length
    pax_adults = members.length - pax_children - pax_infants
    beds ||= members.filter(({ bed_required }) => bed_required).length
  }
  return {
    pax_adults,
    pax_children,
    pax_infants,
    beds,
    pax_count: pax_adults + pax_children + pax_infants,
    pax_breakdown: `A:${pax_adults},C:${pax_children},I:${pax_infants}`,
  }
}

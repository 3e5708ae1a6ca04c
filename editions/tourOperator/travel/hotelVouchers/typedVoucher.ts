/*
 * Turns a stored or blank voucher into the texts that a form edits, and turns those texts back
 * into the values to be saved. While someone types, the stay rows keep dates and nights in step.
 * Before a save, `staysRefusal` has to be asked, because `voucherValues` drops unnamed stays
 * without a word. Figures stay text until then; rupee amounts and invoice lines are worked out
 * from the settings passed in.
 */
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted, trimmed } from '#core/formats/texts.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { addDays, daysSince, formatListDate } from '../../access/dates.ts'
import type { AgencySettings } from '../../access/settings.ts'
import { cities, roomTypes } from '../lineDocuments/choices.ts'
import type { DocumentLine } from '../lineDocuments/lineDocument.ts'
import {
  lineOf,
  newRow,
  openRow,
  priceRefusal,
  type Row,
  type RowKind,
  roomNightsOf,
  roomsOf,
  roomsText,
  rowAmounts,
  staySide,
  storedRow,
  textsOf,
} from '../lineDocuments/rows.ts'
import { type HotelVoucher, hotelVouchers } from './hotelVoucher.ts'

// A hotel voucher as its form holds it, and the way from there to what is stored.

export const stayRows: RowKind = {
  key: 'hotels',
  noun: 'Hotel Row',
  title: '🏨 Accommodation',
  fields: [
    { key: 'city', label: 'City', choices: cities },
    { key: 'hotel_name', label: 'Hotel Name', hint: 'e.g. Burj Noor (400 m)' },
    { key: 'view_type', label: 'View' },
    { key: 'room_type', label: 'Room Type', choices: roomTypes },
    { key: 'rooms', label: 'Rooms', form: 'number', whole: true },
    { key: 'checkin_date', label: 'Check-in', form: 'date' },
    { key: 'checkout_date', label: 'Check-out', form: 'date' },
    { key: 'nights', label: 'Nights', form: 'number', whole: true },
    { key: 'meal_plan', label: 'Meal', choices: ['RO', 'BB', 'HB', 'FB'] },
    { key: 'conf_no', label: 'Conf #' },
    { key: 'sup', label: 'Supplier', form: 'supplier', hint: '— Supplier —' },
  ],
  sides: {
    buy: staySide('buy', 'Buying Rate / Night'),
    sell: staySide('sell', 'Selling Rate / Night'),
  },
  // All values are texts, as in every row of the form. With 0 nights a new row adds nothing to the
  // total until dates or nights are entered.
  defaults: () => ({
    city: 'Makkah',
    room_type: 'Sharing',
    meal_plan: 'RO',
    rooms: '1',
    nights: '0',
    buy_cur: 'SAR',
    sell_cur: 'SAR',
  }),
  // Returns only the fields that have to change after `changed` was edited. Nights and check-out
  // each follow the other: check-in 1 March with 4 nights gives check-out 5 March, and that
  // check-out gives 4 nights. An empty object leaves the row as typed.
  follow: ({ checkin_date, checkout_date, nights }, changed): Row => {
    // Nights lead when they were just typed, or when a check-in is set with no check-out yet.
    // Without a check-in or with 0 nights there is nothing to count from.
    if (changed === 'nights' || (changed === 'checkin_date' && !checkout_date))
      return checkin_date && numberIn(nights) > 0 ? { checkout_date: addDays(checkin_date, numberIn(nights)) } : {}
    // Other fields, such as the rooms, must not recompute the nights, or a figure typed by hand
    // would be lost.
    const isDate = changed === 'checkin_date' || changed === 'checkout_date'
    // The `|| 0` turns an empty date or an unusable difference into 0, which the next line treats
    // as no change.
    const between = (isDate && checkout_date && daysSince(checkin_date, checkout_date)) || 0
    return between > 0 ? { nights: String(between) } : {}
  },
  // The invoice line of a stay. Its quantity is room nights, so 4 nights in 2 rooms give 8, and
  // its rate is the selling rate in its own currency, for example "120 SAR".
  line: (row) => ({
    cat: 'hotel',
    desc: row.hotel_name,
    detail: dotted(
      row.city,
      roomsText(row),
      row.meal_plan,
      (row.checkin_date || row.checkout_date) &&
        `${formatListDate(row.checkin_date)} → ${formatListDate(row.checkout_date)}`,
    ),
    qty: roomNightsOf(row),
    rate: `${row.sell_rate || 0} ${row.sell_cur}`,
  }),
}

type Transport = HotelVoucher['transports'][number]
/** `isBought`: its cost was stored before, and may be a secret. Who types a new one sees it. */
type TypedTransport = Transport & { isBought?: boolean }

const ownTransport = 'Company Transport'

/**
 * The preset transporter and type do not keep a row alive: when saving, only a description, a date
 * or a price does.
 */
export const newTransport = (description = ''): TypedTransport => ({
  travel_date: '',
  transporter: ownTransport,
  type: 'Economy By Bus',
  description,
  sup: '',
  buy: '',
  sell: '',
})

/**
 * A function rather than a constant, so that each form starts with rows of its own.
 */
const startingStays = () => ['Makkah', 'Medinah'].map((city) => ({ ...newRow(stayRows), city, view_type: 'Standard' }))
/**
 * These become the descriptions of a new voucher's transport rows. A row with a description is
 * stored even without a price, so an untouched trip is saved with the voucher but not billed.
 */
const usualTrips = ['Ziarat (Makkah)', 'Ziarat (Madina)', 'Round Trip (Jed-Mak-Med-Mak-Jed)']

/**
 * Gives at least one row for a direction, so that the form has something to type into. The
 * direction travels inside the row, because saving joins both lists into one and reopening parts
 * them by it. A blank row has no flight and is dropped again on saving.
 */
function flightRows({ flights }: HotelVoucher, direction: string): readonly Row[] {
  const stored = flights.filter((flight) => flight.direction === direction)
  return stored.length > 0 ? stored.map(textsOf) : [{ flight: '', sector: '', departure: '', arrival: '', direction }]
}

/** `number` is the one that the form shows: the voucher's own, or the next of the series. */
export function typedVoucher(stored: HotelVoucher | undefined, number: string) {
  // A new voucher takes its starting values from the record definition, so both cases run through
  // the same code below.
  const voucher = stored ?? hotelVouchers.make()
  // an empty date stands for the day on which it is saved
  const { manual_no, voucher_date, group_id, family_head, package_name, special_instructions, notes } = voucher
  const { customer_id, customer_name, lead_phone, consultant, hotels, transports } = voucher
  // `number` stays as it was shown while `voucher_no` is edited; saving compares the two to see
  // whether someone typed another number. Stays and transports get their starting rows only when
  // the voucher has none, so an edit does not bring back rows that were left out.
  return {
    number,
    voucher_no: number,
    ...{ manual_no, voucher_date, group_id, family_head, package_name, special_instructions, notes },
    pax_adults: String(voucher.pax_adults),
    pax_children: String(voucher.pax_children),
    pax_infants: String(voucher.pax_infants),
    beds: String(voucher.beds),
    total_nights: String(voucher.total_nights),
    billing: { customer_id, customer_name, lead_phone, consultant } as Row,
    hotels: (hotels.length > 0 ? hotels.map((stay) => openRow(stayRows, stay)) : startingStays()) as readonly Row[],
    transports:
      transports.length > 0
        ? transports.map((row): TypedTransport => ({ ...row, isBought: numberIn(row.buy) > 0 }))
        : usualTrips.map((trip) => newTransport(trip)),
    departures: flightRows(voucher, 'Departure'),
    arrivals: flightRows(voucher, 'Arrival'),
  }
}

export type TypedVoucher = ReturnType<typeof typedVoucher>

/**
 * Counts nights, not room nights: 4 nights in 2 rooms add 4. Unnamed stays count too, unless the
 * caller has removed them.
 */
export const nightsOf = (stays: readonly Row[]): number => sumOf(stays, ({ nights }) => numberIn(nights))

/** A stay without a hotel's name is neither stored nor billed. */
const namedStays = ({ hotels }: TypedVoucher): Row[] => hotels.filter(({ hotel_name }) => hotel_name.trim())

/** Why a stay cannot be saved: without a name it would be left out, though it shows what the customer pays. */
function stayRefusal(stay: Row, settings: AgencySettings): string | undefined {
  // A named stay is checked for its prices only.
  if (stay.hotel_name.trim()) return priceRefusal(stayRows, stay, settings)
  // An unnamed stay with no selling amount passes and is later dropped, even if it has a buying
  // rate. That lets the untouched starting rows through.
  return rowAmounts(stayRows, stay, settings).sell > 0
    ? 'Hotel Name likhein, ya us ka selling rate hata dein.'
    : undefined
}

/**
 * Gives the first refusal only, in the order of the rows, or undefined when all stays may be
 * saved.
 */
export const staysRefusal = ({ hotels }: TypedVoucher, settings: AgencySettings): string | undefined =>
  hotels.map((stay) => stayRefusal(stay, settings)).find(Boolean)

/**
 * The later spreads win over `storedRow`: the rates stay the trimmed texts that were typed, nights
 * and rooms become numbers, and the rupee amounts are added beside them.
 */
function storedStay(row: Row, settings: AgencySettings) {
  const { buy, sell } = rowAmounts(stayRows, row, settings)
  const { buy_rate, sell_rate } = trimmed(row)
  const figures = { nights: numberIn(row.nights), rooms: roomsOf(row), buy_pkr: buy, sell_pkr: sell }
  return { ...storedRow(stayRows, row, settings), buy_rate, sell_rate, ...figures } as HotelVoucher['hotels'][number]
}

/**
 * Amounts are taken as they stand, without a currency conversion. The quantity is fixed at 1, so
 * the rate is the selling price itself. An empty type is billed under the plain word "Transport".
 */
const transportLine = ({ sup, buy, sell, type, description, travel_date }: Transport): DocumentLine => ({
  cat: 'transport',
  sup,
  buy: numberIn(buy),
  sell: numberIn(sell),
  desc: type || 'Transport',
  detail: dotted(description, travel_date && formatListDate(travel_date)),
  qty: 1,
  rate: amountText(numberIn(sell)),
})

/**
 * A cost alone is enough, so a service bought for 7,000 and given free still gets a line and its
 * cost is booked.
 */
const isPriced = ({ buy, sell }: DocumentLine) => buy > 0 || sell > 0

/**
 * Builds everything that a save sends. The form header also calls it while drawing, so it must
 * stay free of side effects and cope with a half-filled form.
 */
export function voucherValues(typed: TypedVoucher, settings: AgencySettings) {
  const stays = namedStays(typed)
  // `isBought` belongs to the form only and is taken out before the row is stored. Trimming comes
  // before the filter, so a description of blanks counts as empty.
  const transports = typed.transports
    .map(({ isBought: _, ...row }) => trimmed(row) as Transport)
    .filter((row) => row.description || row.travel_date || isPriced(transportLine(row)))
  const { customer_id, customer_name, lead_phone, consultant } = trimmed(typed.billing)
  // An unchanged number is left out on an edit too. The nights of the named stays win over the
  // typed total, which counts only when they add up to 0. A linked customer account empties the
  // typed name, so that the two cannot disagree. Flights without a flight number are dropped, even
  // with a sector typed. Lines without a price are left out, stays before transports.
  return {
    // Another form or device may take the number that this one shows, so only a typed one is sent.
    ...(typed.voucher_no.trim() !== typed.number && { voucher_no: typed.voucher_no }),
    manual_no: typed.manual_no.trim(),
    voucher_date: typed.voucher_date,
    group_id: typed.group_id,
    family_head: typed.family_head.trim(),
    package_name: typed.package_name.trim(),
    pax_adults: numberIn(typed.pax_adults),
    pax_children: numberIn(typed.pax_children),
    pax_infants: numberIn(typed.pax_infants),
    beds: numberIn(typed.beds),
    total_nights: nightsOf(stays) || numberIn(typed.total_nights),
    special_instructions: typed.special_instructions.trim(),
    notes: typed.notes.trim(),
    customer_id,
    customer_name: customer_id ? '' : customer_name,
    lead_phone,
    consultant,
    hotels: stays.map((row) => storedStay(row, settings)),
    transports,
    flights: [...typed.departures, ...typed.arrivals]
      .map((row) => trimmed(row) as HotelVoucher['flights'][number])
      .filter(({ flight }) => flight),
    lines: [...stays.map((row) => lineOf(stayRows, row, settings)), ...transports.map(transportLine)].filter(isPriced),
  }
}

/*
 * Describes the hotel booking as data for the shared line-document form: one stay row with its
 * choices and starting values, a buying and a selling side, and the texts for checking and saving.
 * While the user types, `follow` fills in the check-out from the check-in and the nights. `line`
 * turns the finished row into a document line, and `values` lifts its rooms and nights up to the
 * booking itself. The check, the values and the note read `rows.own[0]`, so the form must hold its
 * stay row whenever they run.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { addDays, formatListDate } from '../../access/dates.ts'
import { cities, meals, roomTypes } from '../lineDocuments/choices.ts'
import { type DocumentForm, headerFields, ownRow } from '../lineDocuments/documentForm.ts'
import { labelled, type Row, type RowKind, roomNightsOf, roomsOf, roomsText, staySide } from '../lineDocuments/rows.ts'

export const bookingStatuses = ['Confirmed', 'Tentative', 'Completed', 'Cancelled']

/** The check-out follows the check-in and the nights, and can be picked by hand afterwards. */
function followCheckout(row: Row, changed: string): Row {
  // False for zero or empty nights, so the check-out is then left as it was. A check-in on the
  // 10th with 3 nights gives the 13th.
  const checkout = numberIn(row.nights) > 0 && addDays(row.checkin, numberIn(row.nights))
  // A change of any other field, the check-out included, returns no patch. That lets a date picked
  // by hand stand until the check-in or the nights change again.
  return checkout && (changed === 'checkin' || changed === 'nights') ? { checkout } : {}
}

const stay: RowKind = {
  key: ownRow,
  noun: 'Hotel',
  isSingle: true,
  fields: [
    { key: 'city', label: 'City *', choices: cities },
    { key: 'hotel', label: 'Hotel Name *', form: 'capitals', hint: 'Hotel name' },
    { key: 'view', label: 'View', choices: ['Standard', 'City View', 'Haram View', 'Kaaba View'] },
    { key: 'checkin', label: 'Check-in *', form: 'date' },
    { key: 'nights', label: 'Nights *', form: 'number', whole: true },
    { key: 'checkout', label: 'Check-out', form: 'date' },
    { key: 'rooms', label: 'Rooms', form: 'number', whole: true },
    { key: 'room_type', label: 'Room Type', choices: [...roomTypes, 'Single Room', 'Family Suite'] },
    { key: 'meal', label: 'Meal', choices: meals },
    { key: 'conf_no', label: 'Confirmation #' },
    { key: 'status', label: 'Booking Status', choices: bookingStatuses },
  ],
  sides: { buy: staySide('buy', 'Buying Rate / Room / Night'), sell: staySide('sell', 'Selling Rate / Room / Night') },
  defaults: () => ({
    city: 'Makkah',
    view: 'Standard',
    nights: '1',
    rooms: '1',
    room_type: 'Double',
    meal: 'Room Only',
    status: 'Confirmed',
    buy_cur: 'SAR',
    sell_cur: 'SAR',
  }),
  follow: followCheckout,
  // The quantity counts room nights because the selling rate is for one room and one night.
  // Without a check-in the date range is passed on empty, so no lone arrow appears.
  line: (row) => ({
    cat: 'hotel',
    desc: row.hotel,
    detail: dotted(
      row.city,
      row.checkin && `${formatListDate(row.checkin)} → ${formatListDate(row.checkout)}`,
      `${numberIn(row.nights)} N`,
      roomsText(row),
      row.view,
      row.meal,
      labelled('Conf', row.conf_no),
    ),
    qty: roomNightsOf(row),
    rate: `${amountText(numberIn(row.sell_rate), 2)} ${row.sell_cur}`,
  }),
}

export const hotelBookingForm: DocumentForm = {
  prefix: 'hbk_',
  title: 'Hotel Booking',
  headerTitle: 'Guest & Party Account',
  header: Object.values(headerFields),
  rowKinds: [stay],
  check: ({ header, rows }) =>
    header.lead_pax && rows.own[0].hotel ? undefined : 'Guest name aur Hotel zaroori hain.',
  values: ({ rows }) => ({ rooms: roomsOf(rows.own[0]), nights: numberIn(rows.own[0].nights) }),
  // The text must match the entry in `bookingStatuses` exactly, or the note stops showing.
  note: ({ rows }) =>
    rows.own[0].status === 'Cancelled' ? 'Cancelled booking ki ledger posting nahi hoti.' : undefined,
  notesLabel: 'Notes',
  saveLabel: 'Save Booking',
  saved: '✅ Hotel booking save ho gayi — ledger update.',
}

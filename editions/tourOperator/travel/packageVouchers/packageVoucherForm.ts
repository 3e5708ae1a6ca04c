/*
 * Defines the package voucher form: its header, five kinds of rows and the rules for turning them
 * into stored values and invoice lines. Each kind with a buying and a selling side gives amounts
 * in its own currency; the shared row code converts these to rupees before it calls `line`. A
 * stored row passes through `upgrade` when it is opened, so the fields and `line` need to know
 * just the present form. The field keys are also the stored keys, so renaming one cuts off
 * vouchers saved earlier.
 */
import { amountText, rateText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { addDays, displayDate, formatListDate, todayText } from '../../access/dates.ts'
import { cities, meals, roomTypes, vehicles, visaStatuses } from '../lineDocuments/choices.ts'
import { rowFields as common, fareSides } from '../lineDocuments/commonFields.ts'
import { type DocumentForm, headerFields } from '../lineDocuments/documentForm.ts'
import {
  countIn,
  labelled,
  perPieceSide,
  pricedSide,
  type Row,
  type RowKind,
  roomNightsOf,
  roomsText,
  type Side,
  spaced,
  staySide,
} from '../lineDocuments/rows.ts'

const cat = 'package'
/**
 * One list serves every kind that repeats: `newRow` copies a key just when the last row has a
 * value for it, so keys foreign to a kind are skipped. `isFilled` ignores these keys as well, so a
 * row in which nothing but the supplier was chosen still counts as empty.
 */
const repeat = ['sup', 'cur_b', 'cur_s', 'cur', 'buy_cur', 'sell_cur', 'city', 'airline', 'sector']
/**
 * Starting values only: a currency repeated from the last row is spread after the defaults and
 * wins over these.
 */
const inRupees = { cur_b: 'PKR', cur_s: 'PKR' }

const visas: RowKind = {
  key: 'visas',
  noun: 'Visa',
  fields: [
    common.supplier,
    { ...common.pax, label: 'Customer Name *', hint: 'Full name' },
    common.passport,
    common.visaType,
    { key: 'visa_no', label: 'Visa Number', hint: 'Visa number' },
    common.country,
    { key: 'status', label: 'Status *', choices: visaStatuses, hint: 'Select Status' },
    // A visa is one passenger's; only older vouchers have several in a row.
    { key: 'qty', label: 'QTY', form: 'number', whole: true, when: (row) => row.qty !== '1' },
  ],
  sides: {
    buy: perPieceSide('buy_each', 'Buying Rate *', 'cur_b'),
    sell: perPieceSide('sell_each', 'Sale Rate *', 'cur_s'),
  },
  defaults: () => ({ visa_type: 'Umrah eVisa', country: 'Saudi Arabia', qty: '1', ...inRupees }),
  repeat,
  // `sell` arrives in rupees for the whole row, so it is divided back to a price for one. Three
  // visas at 100 SAR with a rate of 75 make 22500, and the line shows 7500. `countIn` turns 0 or
  // an empty quantity into 1, so the division cannot be by zero.
  line: (row, { sell }) => ({
    cat,
    desc: `Visa: ${row.visa_type || 'Visa'} — ${row.pax}`,
    detail: dotted(labelled('PP', row.passport), row.country, labelled('V#', row.visa_no), row.status),
    qty: countIn(row.qty),
    rate: rateText(sell / countIn(row.qty)),
  }),
}

const tickets: RowKind = {
  key: 'tickets',
  noun: 'Ticket',
  fields: [common.supplier, common.pax, common.pnr, common.ticketNo, common.airline, common.sector, common.sectorType],
  sides: fareSides(),
  defaults: () => ({ airline: 'Saudia', sector_type: 'INTERNATIONAL', ...inRupees }),
  repeat,
  // An older ticket has a price for each piece and no `basic`. The test for undefined works
  // because `openRow` passes the stored texts before blank fields are merged in. A row that
  // already has `basic` is returned as it is, so its amounts are not multiplied a second time.
  upgrade: (row) => {
    if (row.buy_each === undefined || row.basic !== undefined) return row
    // A piece price of 500 with a quantity of 2 becomes 1000; a missing quantity counts as 1.
    const total = (each = '') => String(numberIn(each) * countIn(row.qty ?? ''))
    return { ...row, basic: total(row.buy_each), sell: total(row.sell_each) }
  },
  // No `qty` is given, so the 1 from `lineOf` stands and the rate equals the whole selling amount
  // in rupees.
  line: (row, { sell }) => ({
    cat,
    desc: `Ticket: ${row.pax}`,
    detail: dotted(spaced(row.airline, row.sector), labelled('PNR', row.pnr), labelled('TKT', row.ticket_no)),
    rate: amountText(sell),
  }),
}

/**
 * The one source of the check-out date for the field, the stored value and the line: a check-in on
 * 1 March with 3 nights gives 4 March.
 */
const checkoutOf = (row: Row) => addDays(row.checkin, numberIn(row.nights))

/**
 * Adds a worked-out total to the shared hotel side. A rate of 120 for 5 nights and 2 rooms shows
 * 1200 with the side's currency, before any conversion to rupees.
 */
function stay(name: 'buy' | 'sell', rate: string, total: string): Side {
  const side = staySide(name, rate)
  // Having `shows` keeps this field out of `fieldsOf`, so it gets no blank value in a new row and
  // its key is not stored as an amount.
  const inOwnCurrency = {
    key: `${name}_total`,
    label: total,
    shows: (row: Row) => `${amountText(side.amount(row), 2)} ${row[`${name}_cur`]}`,
  }
  return { ...side, fields: [...side.fields, inOwnCurrency] }
}

const hotels: RowKind = {
  key: 'hotels',
  noun: 'Hotel',
  fields: [
    common.supplier,
    common.pax,
    { key: 'hotel', label: 'Hotel Name *', form: 'capitals', hint: 'Hotel name' },
    common.country,
    { key: 'city', label: 'City *', choices: cities },
    { key: 'rooms', label: 'Rooms/Beds *', form: 'number', whole: true },
    { key: 'room_type', label: 'Room Type *', choices: roomTypes },
    { key: 'checkin', label: 'Check-in *', form: 'date' },
    { key: 'nights', label: 'Nights *', form: 'number', whole: true },
    { key: 'checkout', label: 'Check-out (auto)', shows: (row) => displayDate(checkoutOf(row)) || '—' },
    { key: 'adults', label: 'Adults *', form: 'number', whole: true },
    { key: 'child', label: 'Child *', form: 'number', whole: true },
    { key: 'confirmation', label: 'Confirmation Number *', hint: 'Confirmation' },
    { key: 'meal', label: 'Meal *', choices: meals },
  ],
  sides: {
    buy: stay('buy', 'Buying Rate P.Night *', 'Total Buying Amount'),
    sell: stay('sell', 'Sale Rate P.Night *', 'Total Sale Amount'),
  },
  defaults: () => ({
    country: 'Saudi Arabia',
    city: 'Makkah',
    rooms: '1',
    room_type: 'Quad',
    checkin: todayText(),
    nights: '1',
    adults: '1',
    child: '0',
    meal: 'Room Only',
    buy_cur: 'SAR',
    sell_cur: 'SAR',
  }),
  repeat,
  // `checkout` is a shown field and so is missing from a new row; this writes it into the row as a
  // value. It ignores which field changed and works the date out afresh.
  follow: (row) => ({ checkout: checkoutOf(row) }),
  // Quantity is rooms times nights and the rate stays in the selling currency, unlike the visa
  // line: 2 rooms for 3 nights at 100 SAR read as 6 and "100 SAR", while the line's `sell` is in
  // rupees.
  line: (row) => ({
    cat,
    desc: `Hotel: ${row.hotel}`,
    detail: dotted(
      row.city,
      `${formatListDate(row.checkin)} → ${formatListDate(checkoutOf(row))}`,
      `${numberIn(row.nights)}N`,
      roomsText(row),
      row.meal,
      labelled('Conf', row.confirmation),
    ),
    qty: roomNightsOf(row),
    rate: `${row.sell_rate || 0} ${row.sell_cur}`,
  }),
}

const transports: RowKind = {
  key: 'transports',
  noun: 'Transport',
  title: 'Private Transport Details',
  fields: [
    common.supplier,
    { key: 'flight_no', label: 'Flight No (Optional)', form: 'capitals', hint: 'Flight number' },
    { key: 'vehicle', label: 'Select Transport *', choices: vehicles },
    common.travelDate,
    { key: 'travel_time', label: 'Travel Time', hint: 'e.g. 14:30' },
    { key: 'route', label: 'Route', form: 'capitals', hint: 'e.g. JED-MAK' },
    { key: 'reg_no', label: 'Transport Reg#', form: 'capitals', hint: 'Registration' },
    { key: 'capacity', label: 'Transport Capacity', hint: 'Capacity' },
    { key: 'driver', label: 'Driver Name', hint: 'Driver name' },
    { key: 'driver_phone', label: 'Driver Number', hint: 'Phone number' },
  ],
  sides: { buy: pricedSide('buy', 'Buy Rate *', 'cur'), sell: pricedSide('sell', 'Sell Rate *', 'cur_s') },
  defaults: () => ({ vehicle: 'Economy By Bus', cur: 'SAR', cur_s: 'SAR' }),
  repeat,
  // `cur` is the buying currency and `cur_s` the selling one. A row stored with just `cur` sells
  // in that currency too; without this step a row in USD would take SAR for its sale from the new
  // row that `openRow` lays beneath it.
  upgrade: (row) => ({ ...row, cur: row.cur || 'SAR', cur_s: row.cur_s || row.cur || 'SAR' }),
  line: (row) => ({
    cat,
    desc: `Transport: ${row.vehicle}`,
    detail: dotted(
      row.route,
      spaced(row.travel_date && formatListDate(row.travel_date), row.travel_time),
      labelled('Flight', row.flight_no),
      labelled('Reg#', row.reg_no),
      labelled('Capacity', row.capacity),
      labelled('Driver', spaced(row.driver, row.driver_phone)),
    ),
    rate: `${row.sell || 0} ${row.cur_s}`,
  }),
}

/**
 * Without `sides` these rows add nothing to the amounts and are skipped by the price check.
 */
const flights: RowKind = {
  key: 'flights',
  noun: 'Flight',
  fields: [
    { key: 'flight_no', label: 'Flight No', form: 'capitals' },
    { key: 'from', label: 'From', form: 'capitals' },
    { key: 'to', label: 'To', form: 'capitals' },
    { key: 'date', label: 'Flight Date', form: 'date' },
    { key: 'departure', label: 'Departure Time', hint: 'e.g. 14:30' },
    { key: 'arrival', label: 'Arrival Time', hint: 'e.g. 18:10' },
    { key: 'pnr', label: 'Flight PNR', form: 'capitals' },
  ],
}

/** The kinds of rows that are bought and sold. */
export const components = [visas, tickets, hotels, transports]

const { date, manualNo, customer, walkIn, consultant, leadPax, leadPhone } = headerFields

export const packageVoucherForm: DocumentForm = {
  prefix: 'pkv_',
  title: 'Package Voucher Details',
  headerTitle: 'Party Account',
  header: [
    { ...customer, label: 'Party Account *' },
    date,
    { key: 'departure_date', label: 'Departure Date', form: 'date' },
    { key: 'arrival_date', label: 'Arrival Date', form: 'date' },
    manualNo,
    walkIn,
    leadPax,
    { ...leadPhone, label: 'Lead Pax Phone *' },
    consultant,
  ],
  rowKinds: [...components, flights],
  // Flights are not among `components`, so a voucher that holds nothing but flights is refused.
  check: ({ rows }) =>
    components.some(({ key }) => rows[key].length > 0)
      ? undefined
      : 'Kam az kam ek Visa / Ticket / Hotel / Transport bharein.',
  // A typed lead passenger wins; otherwise it is the first name found in visas, then tickets, then
  // hotels. Visas also win for the number of people: 4 visas give 4 whatever the hotels say.
  // Without visas, hotel rows for 2 adults and 1 child and for 2 adults give 5.
  values: ({ header, rows }) => ({
    lead_pax: header.lead_pax || ([...rows.visas, ...rows.tickets, ...rows.hotels].find(({ pax }) => pax)?.pax ?? ''),
    pax: rows.visas.length || sumOf(rows.hotels, (row) => numberIn(row.adults) + numberIn(row.child)),
  }),
  note: () =>
    'Har component apne supplier ke khate mein jata hai (Cost Dr / Supplier Cr) aur poora package customer par (Customer Dr / Revenue Cr).',
  saveLabel: 'SAVE VOUCHER',
  saved: '✅ Package voucher save ho gaya — ledger update.',
}

import { amountText, rateText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { displayDate, todayText } from '../../access/dates.ts'
import { cabins } from '../lineDocuments/choices.ts'
import { rowFields as common, fareSides } from '../lineDocuments/commonFields.ts'
import { type InvoiceType, invoiceTypes } from '../lineDocuments/lineDocument.ts'
import { countIn, labelled, perPieceSide, pricedSide, type Row, type RowKind, spaced } from '../lineDocuments/rows.ts'

const inRupees = { cur_b: 'PKR', cur_s: 'PKR' }
const prices = {
  buy: pricedSide('buy', 'Buying Price *', 'cur_b'),
  sell: pricedSide('sell', 'Selling Price *', 'cur_s'),
}
/** `flight`, `seat_block` and `passport` are there when the seat was sold from a block. */
const flightText = (row: Row) =>
  dotted(
    spaced(row.airline, row.flight, row.sector),
    spaced(labelled('PNR', row.pnr), row.seat_block),
    labelled('TKT', row.ticket_no),
    labelled('PP', row.passport),
  )

const travelDays = ({ travel_date, return_date }: Row) =>
  [travel_date, return_date].filter(Boolean).map(displayDate).join(' → ')

/** Older rows have one currency for both sides. */
const withCurrencies = (row: Row): Row => (row.cur && !row.cur_b ? { ...row, cur_b: row.cur, cur_s: row.cur } : row)

function upgradeTicket(stored: Row): Row {
  const row = { ...withCurrencies(stored) }
  if (row.dom_int && !row.sector_type) row.sector_type = row.dom_int === 'DOM' ? 'DOMESTIC' : 'INTERNATIONAL'
  if (row.sell === undefined && row.basic)
    row.sell = String(numberIn(row.basic) + numberIn(row.taxes ?? '') + numberIn(row.markup ?? ''))
  return row
}

const tables: Record<InvoiceType, Omit<RowKind, 'key'>> = {
  ticket: {
    noun: 'Ticket',
    fields: [
      common.supplier,
      common.pax,
      common.travelDate,
      { key: 'return_date', label: 'Return Date', form: 'date' },
      common.pnr,
      { ...common.ticketNo, hint: 'Ticket number (optional)' },
      common.airline,
      common.sector,
      common.sectorType,
      { key: 'cabin', label: 'Cabin *', choices: cabins },
      { key: 'gds', label: 'GDS', choices: ['GDS', 'Airline Portal', 'Consolidator'], hint: 'Select' },
    ],
    sides: fareSides({ key: 'commission', label: 'Commission (−)', form: 'number' }),
    defaults: () => ({
      sector_type: 'INTERNATIONAL',
      cabin: 'Economy',
      airline: 'PIA',
      travel_date: todayText(),
      ...inRupees,
    }),
    repeat: [
      'sup',
      'travel_date',
      'return_date',
      'pnr',
      'airline',
      'flight',
      'sector',
      'seat_block',
      'sector_type',
      'cabin',
      'gds',
      'cur_b',
      'cur_s',
    ],
    upgrade: upgradeTicket,
    line: (row, { sell }) => ({
      desc: row.pax,
      detail: dotted(flightText(row), row.gds, row.cabin, labelled('Travel', travelDays(row))),
      rate: amountText(sell),
    }),
  },
  refund: {
    noun: 'Return Ticket',
    fields: [
      common.supplier,
      common.pax,
      common.pnr,
      common.ticketNo,
      { ...common.airline, label: 'Airline', hint: 'Select' },
      { ...common.sector, label: 'Sector' },
      { key: 'refund_date', label: 'Refund Date', form: 'date' },
    ],
    sides: {
      buy: {
        ...pricedSide('sup_refund', 'Refund from Supplier *'),
        title: 'Supplier Side',
        total: 'Supplier Refund (PKR)',
      },
      sell: {
        ...pricedSide('cust_refund', 'Refund to Customer *'),
        title: 'Customer Side',
        total: 'Customer Refund (PKR)',
      },
    },
    repeat: ['sup', 'pnr', 'airline', 'sector'],
    line: (row, { buy, sell }) => ({
      desc: `Refund: ${row.pax}`,
      detail: dotted(flightText(row), buy > 0 ? `charges ${amountText(buy - sell)}` : ''),
      rate: amountText(sell),
    }),
  },
  visa: {
    noun: 'Visa',
    fields: [
      common.supplier,
      { key: 'shirka', label: 'Shirka', hint: 'Shirka name' },
      common.pax,
      common.country,
      common.visaType,
      { key: 'e_number', label: 'E-Number *', hint: 'Portal number' },
      common.passport,
      { key: 'duration', label: 'Duration *', hint: 'e.g. 30 Days' },
      { key: 'expiry', label: 'Expiry Date *', form: 'date' },
    ],
    sides: prices,
    defaults: () => ({ country: 'Saudi Arabia', duration: '30 Days', ...inRupees }),
    repeat: ['sup', 'shirka', 'country', 'visa_type', 'duration', 'cur_b', 'cur_s'],
    upgrade: withCurrencies,
    line: (row, { sell }) => ({
      desc: `${row.visa_type || 'Visa'} — ${row.pax}`,
      detail: dotted(
        labelled('PP', row.passport),
        row.country,
        row.shirka,
        labelled('E#', row.e_number),
        row.duration,
        labelled('Expiry', displayDate(row.expiry)),
      ),
      rate: amountText(sell),
    }),
  },
  transport: {
    noun: 'Transport',
    fields: [
      common.supplier,
      { key: 'vehicle', label: 'Vehicle Type *', hint: 'e.g. Van, 12 seats' },
      { key: 'route', label: 'Route / Sector *', form: 'capitals', hint: 'e.g. JED to MAK' },
      { key: 'date', label: 'Date *', form: 'date' },
    ],
    sides: prices,
    defaults: () => ({ date: todayText(), cur_b: 'SAR', cur_s: 'SAR' }),
    repeat: ['sup', 'cur_b', 'cur_s'],
    upgrade: withCurrencies,
    line: (row) => ({
      desc: row.vehicle,
      detail: dotted(row.route, displayDate(row.date)),
      rate: `${row.sell || 0} ${row.cur_s}`,
    }),
  },
  general: {
    noun: 'Item',
    isSingle: true,
    fields: [
      { key: 'desc', label: 'Description *', hint: 'Enter Description here...' },
      { key: 'cust_desc', label: 'Description for Customer', hint: 'Enter Description here...' },
    ],
    sides: {
      buy: { ...pricedSide('buy', 'Buying Amount', 'cur_b'), title: 'Supplier Details' },
      sell: { ...pricedSide('sell', 'Selling Amount', 'cur_s'), title: 'Customer Details' },
    },
    defaults: () => inRupees,
    upgrade: withCurrencies,
    line: (row, { sell }) => ({ desc: row.desc, detail: row.cust_desc, rate: amountText(sell) }),
  },
  quick: {
    noun: 'Item',
    title: 'Invoice Details',
    addLabel: 'Add More Items',
    fields: [
      { key: 'desc', label: 'Description', hint: 'Description...' },
      { key: 'qty', label: 'QTY', form: 'number' },
    ],
    sides: { buy: perPieceSide('buy_rate', 'Buying Rate'), sell: perPieceSide('sell_rate', 'Selling Rate') },
    defaults: () => ({ qty: '1' }),
    line: (row) => ({ desc: row.desc, qty: countIn(row.qty), rate: rateText(numberIn(row.sell_rate)) }),
  },
}

export const invoiceRowKind = (type: InvoiceType): RowKind => ({
  ...tables[type],
  key: 'rows',
  line: (row, amounts) => ({ cat: invoiceTypes[type].cat, ...tables[type].line?.(row, amounts) }),
})

/*
 * Enters the sample invoices, bookings and seat block by way of the document operations that the
 * editors use. Invoices and bookings pass through `enter`, which builds form rows, composes them
 * into a document and saves it with any money received. The seat block skips the forms: it is
 * saved directly, and its id is then needed to sell the seats. Each function takes the partner ids
 * from `Demo`, so the partners must exist first.
 */
import { refuse } from '#core/database/refusal.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { agencySettings } from '../access/settings.ts'
import { accounts } from '../posting/accounts.ts'
import { hotelBookingForm } from '../travel/hotelBookings/hotelBookingForm.ts'
import { invoiceForms } from '../travel/invoices/invoiceForms.ts'
import { invoices } from '../travel/lineDocuments/documentFamilies.ts'
import { composeDocument, type DocumentForm } from '../travel/lineDocuments/documentForm.ts'
import { type DocumentDraft, documentOperations } from '../travel/lineDocuments/operations.ts'
import { newRow, type Row } from '../travel/lineDocuments/rows.ts'
import { packageVoucherForm } from '../travel/packageVouchers/packageVoucherForm.ts'
import { seatBlockOperations } from '../travel/seatBlocks/operations.ts'
import { visaTransportForm } from '../travel/visaTransport/visaTransportForm.ts'
import { type Demo, demoLine } from './demo.ts'

const { saveDocument } = documentOperations.writes

/** Fills a form with one row of each kind that is named, and saves it as its editor would. */
function enter({ tx }: Demo, form: DocumentForm, header: Row, typed: Record<string, Row>, received = 0): void {
  // Walks the kinds that the form defines, not the keys that were typed. A kind without typed
  // values gets an empty list, and a typed key that matches no kind is dropped without an error.
  // Typed values lie over the defaults of `newRow`, so a sample names just the cells it needs.
  const rows = form.rowKinds.map((kind) => [kind.key, typed[kind.key] ? [{ ...newRow(kind), ...typed[kind.key] }] : []])
  const values = composeDocument(form, { header, rows: Object.fromEntries(rows) }, storedSettings(tx, agencySettings))
  // `composeDocument` answers with a text when it cannot build the document. That text becomes the
  // refusal, before anything is saved.
  if (typeof values === 'string') refuse(values)
  saveDocument(tx, { prefix: form.prefix, values } as DocumentDraft, '', { amount: received, account: accounts.bank })
}

/**
 * The amounts received differ so that the invoices end in different states. The ticket sells at
 * 105,000 and is paid in full, the visa sells at 46,000 with 20,000 received and leaves 26,000
 * due, and the last two have no receipt.
 */
export function addInvoices(demo: Demo): void {
  const { day, party, supplier } = demo
  const head = (ago: number, customer_id: string, lead_pax = '') => ({ date: day(-ago), customer_id, lead_pax })
  const flight = { sup: supplier.airline, pax: 'ASIF NAWAZ', pnr: 'M4T8LZ', airline: 'Emirates', sector: 'ISB-DXB-ISB' }
  const fare = { travel_date: day(12), basic: '84000', taxes: '14000', sell: '105000' }
  enter(demo, invoiceForms.ticket, head(14, party.firm), { rows: { ...flight, ...fare } }, 105_000)
  const visa = { sup: supplier.visas, pax: 'NAVEED AKHTAR', visa_type: 'Umrah eVisa', passport: 'ZZ6100415' }
  enter(demo, invoiceForms.visa, head(22, party.agent), { rows: { ...visa, buy: '41000', sell: '46000' } }, 20_000)
  const van = { sup: supplier.visas, vehicle: 'Van', route: 'JED TO MAK', date: day(5), buy: '380', sell: '450' }
  enter(demo, invoiceForms.transport, head(7, party.farAgent, 'GUL ZAMAN'), { rows: van })
  enter(demo, invoiceForms.general, head(1, party.firm), {
    rows: { desc: 'Travel insurance', buy: '6500', sell: '8000' },
  })
}

export function addBookings(demo: Demo): void {
  const { day, party, supplier } = demo
  const header = { date: day(-4), customer_id: party.farAgent, lead_pax: 'GUL ZAMAN', supplier_id: supplier.hotels }
  // Dates and nights are typed separately and must agree: 7 nights from day 17 end on day 24. The
  // package voucher reuses this stay and has the same two dates as its departure and arrival.
  const stay = {
    hotel: 'DAR AL WAFA',
    checkin: day(17),
    nights: '7',
    checkout: day(24),
    buy_rate: '180',
    sell_rate: '210',
  }
  enter(demo, hotelBookingForm, header, { own: stay }, 50_000)
  const job = { service: 'Combo', route: 'Jeddah - Makkah', travel_date: day(17), buy: '52000', sell: '59000' }
  enter(demo, visaTransportForm, { ...header, supplier_id: supplier.visas }, { own: job }, 59_000)

  const pax = 'SHAHID IQBAL'
  const journey = { date: day(-11), customer_id: party.agent, departure_date: day(17), arrival_date: day(24) }
  const parts = {
    visas: { sup: supplier.visas, pax, passport: 'ZZ6100522', buy_each: '41000', sell_each: '46000' },
    tickets: { sup: supplier.airline, pax, pnr: 'R7B2WD', sector: 'ISB-JED-ISB', basic: '152000', sell: '160000' },
    hotels: { ...stay, sup: supplier.hotels, pax },
  }
  enter(demo, packageVoucherForm, journey, parts, 200_000)
}

/**
 * Five seats at 118,000 make a cost line of 590,000. Its selling price is 0 because the income
 * comes from the seats, sold one by one at 152,000.
 */
export function addSeatBlock({ tx, day, party, supplier }: Demo): void {
  const flight = { airline: 'SAUDIA', flight: 'SV-727', sector: 'ISB-JED-ISB', travel_date: day(30), pnr: 'G8N5XA' }
  const [seats, cost, sale] = [5, 118_000, 152_000]
  const lines = [demoLine('ticket', 'Seat block SV-727 ISB-JED-ISB', supplier.airline, seats, cost, 0)]
  const values = { ...flight, seats, cost, sale, lines, supplier_id: supplier.airline, date: day(-16) }
  const block = saveDocument(tx, { prefix: 'blk_', values })
  // Four of the five seats are sold, so one stays open. Each buyer pays 100,000 of 152,000, which
  // leaves 52,000 due per seat, and each sale gets a fresh id with the invoice prefix.
  for (const [at, pax] of ['ZAHID KARIM', 'RUKHSANA ZAHID', 'ADEEL KARIM', 'MARYAM ADEEL'].entries()) {
    const seat = { pax, passport: `ZZ610063${at}`, customer_id: party.agent, price: sale, received: 100_000 }
    seatBlockOperations.writes.sellSeat(tx, block, seat, { newId: tx.newDocId(invoices.prefix) })
  }
}

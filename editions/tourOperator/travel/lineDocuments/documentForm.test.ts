/*
 * Takes the document forms through the whole way from opening to the stored record. `save` opens a
 * form, lays typed texts over its rows, composes the values and stores them in a test agency. The
 * first two tables check the resulting line and the refusals of new documents. The later tests
 * feed a stored document back into `save` to see that rates, names and amounts come through an
 * edit, and the last one changes the form before saving.
 */
import { expect, test } from 'vitest'
import { formatDate } from '#core/formats/dates.ts'
import { storedSettings } from '#editions/shared/settings/settingsDocument.ts'
import { agencySettings } from '../../access/settings.ts'
import { type TestAgency, testAgency } from '../../testAgency.ts'
import { hotelBookingForm } from '../hotelBookings/hotelBookingForm.ts'
import { invoiceForms } from '../invoices/invoiceForms.ts'
import { packageVoucherForm } from '../packageVouchers/packageVoucherForm.ts'
import { visaTransportForm } from '../visaTransport/visaTransportForm.ts'
import { findDocument } from './documentFamilies.ts'
import { carryOver, composeDocument, type DocumentForm, openEntries } from './documentForm.ts'
import { billedName } from './documentTexts.ts'
import type { LineDocument } from './lineDocument.ts'
import type { DocumentDraft } from './operations.ts'
import { newRow, type Row } from './rows.ts'

/**
 * The keys are those of the form's row kinds, with 'own' for a row that lies on the document
 * itself. A lone row may stand without its array.
 */
type Typed = { header?: Row } & Record<string, Row | Row[] | undefined>

/** Opens the form, types over its rows and saves. Gives the stored document or the refusal. */
function save(agency: TestAgency, form: DocumentForm, typed: Typed, stored?: LineDocument): LineDocument | string {
  const opened = openEntries(form, stored)
  const rows = form.rowKinds.map((kind) => {
    // One row, a list or nothing all become a list, and an empty one means that this kind was left
    // alone.
    const changes = [typed[kind.key] ?? []].flat()
    const shown = opened.rows[kind.key]
    // Changes go over the shown rows by position, and one past the end starts from a new row. On a
    // new ticket the first of two changes fills the row already there and the second adds one.
    // Shown rows beyond the last change are dropped, so an edit that touches one row has to list
    // those before it too.
    return [
      kind.key,
      changes.length > 0 ? changes.map((change, at) => ({ ...(shown[at] ?? newRow(kind)), ...change })) : shown,
    ]
  })
  const entries = { header: { ...opened.header, ...typed.header }, rows: Object.fromEntries(rows) }
  const values = composeDocument(
    form,
    entries,
    agency.tx((tx) => storedSettings(tx, agencySettings)),
  )
  // A refusal is a text and ends here, before anything is stored.
  if (typeof values === 'string') return values
  // With the id of a stored document this is an edit; without one it creates a document.
  const id = agency.do.saveDocument({ prefix: form.prefix, values } as DocumentDraft, stored?.uid)
  return agency.tx((tx) => findDocument(tx, id)) as LineDocument
}

const guest = { lead_pax: 'ALI' }

// The amounts rest on the test agency's rates of 282 for USD and 75.1 for SAR. A quantity or room
// count of 0 counts as 1, so two nights at 100 riyals are 200 × 75.1 = 15,020. For the package, 3
// nights × 2 rooms make a quantity of 6, and at 10 riyals each 60 × 75.1 = 4,506. The refund's
// charges are 900 − 800 = 100.
test.each<[string, DocumentForm, Typed, object]>([
  [
    'a ticket less its commission',
    invoiceForms.ticket,
    { rows: { pax: 'ALI', basic: '100', taxes: '20', commission: '10', cur_b: 'USD', sell: '40000' } },
    { cat: 'ticket', buy: 110 * 282, sell: 40000 },
  ],
  [
    'a refund',
    invoiceForms.refund,
    { rows: { pax: 'ALI', pnr: 'AB1', sup_refund: '900', cust_refund: '800' } },
    { desc: 'Refund: ALI', detail: 'PNR AB1 • charges 100' },
  ],
  ['a visa without a type', invoiceForms.visa, { rows: { pax: 'ALI' } }, { cat: 'visa', desc: 'Visa — ALI' }],
  [
    'transport in riyals',
    invoiceForms.transport,
    { rows: { vehicle: 'Van', sell: '100' } },
    { rate: '100 SAR', sell: 100 * 75.1 },
  ],
  [
    'a quick item without a quantity',
    invoiceForms.quick,
    { rows: { desc: 'Photos', qty: '0', buy_rate: '50' } },
    { qty: 1, buy: 50 },
  ],
  [
    'a stay without rooms',
    hotelBookingForm,
    { header: guest, own: { hotel: 'SAFA', nights: '2', rooms: '0', buy_rate: '100' } },
    { cat: 'hotel', qty: 2, buy: 200 * 75.1 },
  ],
  [
    'a visa with transport',
    visaTransportForm,
    { header: guest, own: { service: 'Combo', sell: '5' } },
    { cat: 'visa', desc: 'Umrah eVisa + Economy By Bus' },
  ],
  [
    'transport alone',
    visaTransportForm,
    { header: guest, own: { service: 'Transport', sell: '5' } },
    { cat: 'transport', desc: 'Economy By Bus' },
  ],
  [
    'only the filled rows of a package',
    packageVoucherForm,
    { hotels: { hotel: 'SAFA', checkin: '2024-03-10', nights: '3', rooms: '2', sell_rate: '10' } },
    { qty: 6, rate: '10 SAR', sell: 60 * 75.1, detail: 'Makkah • 10-03-24 → 13-03-24 • 3N • Quad x2 • Room Only' },
  ],
  [
    'two visas in riyals',
    packageVoucherForm,
    { visas: { pax: 'ALI', qty: '2', sell_each: '100', cur_s: 'SAR' } },
    { cat: 'package', qty: 2, rate: '7,510' },
  ],
])('the line of %s', (_, form, typed, line) => {
  // An array has to match in length, so this also proves that empty rows add no line. Keys that
  // are not named are not compared.
  expect(save(testAgency(), form, typed)).toMatchObject({ lines: [line] })
})

// In the second case the other row has only a price, which is enough to count as filled and so to
// need a name. In the fourth the cost would be 5 − 9 = −4.
test.each<[DocumentForm, Typed, string]>([
  [invoiceForms.ticket, {}, 'PAX Name likhein.'],
  [invoiceForms.ticket, { rows: [{ pax: 'ALI' }, { sell: '500' }] }, 'PAX Name likhein.'],
  [invoiceForms.visa, { rows: { pax: 'ALI', sell: '90', cur_s: 'GBP' } }, 'GBP ka rate nahi hai'],
  [invoiceForms.ticket, { rows: { pax: 'ALI', basic: '5', commission: '9' } }, 'minus'],
  [packageVoucherForm, { flights: { flight_no: 'SV-727' } }, 'Kam az kam ek'],
  [hotelBookingForm, { header: guest }, 'Guest name aur Hotel zaroori hain.'],
  [visaTransportForm, { header: guest }, 'Selling price likhein.'],
])('refusal %#', (form, typed, refusal) => {
  expect(save(testAgency(), form, typed)).toContain(refusal)
})

// At 70 the sides come to 80 × 70 = 5,600 and 100 × 70 = 7,000. Renaming the passenger after the
// rate has risen to 80 leaves both. Repricing the sale then gives 200 × 80 = 16,000, while the
// untouched cost stays at 5,600.
test.each<[DocumentForm, string, Row, Row]>([
  [invoiceForms.transport, 'rows', { vehicle: 'Van', buy: '80', sell: '100' }, { sell: '200' }],
  [hotelBookingForm, 'own', { hotel: 'SAFA', buy_rate: '80', sell_rate: '100' }, { sell_rate: '200' }],
  [packageVoucherForm, 'transports', { buy: '80', sell: '100' }, { sell: '200' }],
])('an edit keeps the exchange rate of a side until its amount changes %#', (form, key, row, repriced) => {
  const agency = testAgency()
  agency.do.saveSettings({ sar_rate: '70' })
  const first = save(agency, form, { header: guest, [key]: row }) as LineDocument
  agency.do.saveSettings({ sar_rate: '80' })
  const renamed = save(agency, form, { header: { lead_pax: 'ALI RAZA' } }, first) as LineDocument
  expect(renamed).toMatchObject({ lead_pax: 'ALI RAZA', total_buy: 5600, total_sell: 7000 })
  expect(save(agency, form, { [key]: repriced }, renamed)).toMatchObject({ total_buy: 5600, total_sell: 16000 })
})

// No customer or lead passenger is typed, so the name can only come from the row, and the first
// spelling must not outlast the edit.
test('a passenger without an account is billed under his corrected name', () => {
  const agency = testAgency()
  const invoice = save(agency, invoiceForms.ticket, { rows: { pax: 'ALII' } }) as LineDocument
  const corrected = save(agency, invoiceForms.ticket, { rows: { pax: 'ALI' } }, invoice) as LineDocument
  expect(agency.tx((tx) => billedName(tx, corrected))).toBe('ALI')
})

test('an invoice that has lines but no rows keeps its amounts through an edit', () => {
  const agency = testAgency()
  const line = {
    cat: 'visa',
    sup: agency.addSupplier('Safa'),
    buy: 30,
    sell: 45,
    desc: 'Visas',
    detail: '',
    qty: 1,
    rate: '',
  }
  // Stored without the form, since `composeDocument` would have written `rows` as well. Opening it
  // has to build the rows from `lines`, or the edit would save the invoice without its amounts.
  const id = agency.do.saveDocument({ prefix: 'inv_', values: { type: 'visa', lines: [line] } })
  const before = agency.balances()
  expect(
    save(
      agency,
      invoiceForms.visa,
      {},
      agency.tx((tx) => findDocument(tx, id)),
    ),
  ).toMatchObject({ uid: id })
  // The edit typed nothing, so what it posts must add up to what it took out.
  expect(agency.balances()).toEqual(before)
})

test('a document is of the day on which it is saved, until another is picked', () => {
  const agency = testAgency()
  const dayOf = (header: Row) =>
    (save(agency, invoiceForms.visa, { header, rows: { pax: 'ALI' } }) as LineDocument).date
  // The expected day comes from the agency's own clock, so the result does not hang on when the
  // test runs.
  expect([dayOf({}), dayOf({ date: '2024-03-10' })]).toEqual([
    formatDate(agency.source.time, 'yyyy-MM-dd'),
    '2024-03-10',
  ])
})

test('a sale that is turned into a refund keeps what was typed', () => {
  const { header, rows } = openEntries(invoiceForms.ticket)
  const turned = carryOver(
    { header, rows: { rows: [{ ...rows.rows[0], pax: 'ALI', pnr: 'AB1' }] } },
    invoiceForms.refund,
  )
  // Only texts that are not empty are carried over, so the defaults of the new form survive.
  // `cust_refund` was not typed in the sale and starts out empty.
  expect(turned.rows.rows).toMatchObject([{ pax: 'ALI', pnr: 'AB1', airline: 'PIA', cust_refund: '' }])
})

/*
 * Describes the visa and transport form as data for the shared document editor: its header, its
 * single row of fields, and how that row becomes a document line and stored values. The service
 * chosen in the row governs the rest, deciding which fields apply, the line's category and which
 * values are kept. Amounts travel in a circle: they are typed in the row, kept in the document's
 * line, and read back from its totals when a stored job is opened.
 */
import { dotted } from '#core/formats/texts.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { displayDate, todayText } from '../../access/dates.ts'
import { vehicles, visaStatuses } from '../lineDocuments/choices.ts'
import { type DocumentForm, headerFields, ownRow } from '../lineDocuments/documentForm.ts'
import { documentBuyTotal, documentSellTotal } from '../lineDocuments/lineDocument.ts'
import { labelled, pricedSide, type Row, type RowKind } from '../lineDocuments/rows.ts'

export const services = ['Visa', 'Transport', 'Combo']
const visaTypes = ['Umrah eVisa', 'Hajj Visa', 'Visit Visa', 'Tourist Visa', 'Work Visa', 'Transit Visa']

/**
 * Written as exclusions so that Combo passes both tests and gets the visa type as well as the
 * vehicle.
 */
const hasVisa = ({ service }: Row) => service !== 'Transport'
const hasVehicle = ({ service }: Row) => service !== 'Visa'
/**
 * At least one passenger: a typed "0" counts as 1, in the line's quantity, its detail text and the
 * stored count alike.
 */
const paxOf = (row: Row) => Math.max(1, numberIn(row.pax))

/** The visa type and the vehicle, each empty where the service has none. */
const soldOf = (row: Row) => ({
  visa_type: hasVisa(row) ? row.visa_type : '',
  vehicle: hasVehicle(row) ? row.vehicle : '',
})

const job: RowKind = {
  key: ownRow,
  noun: 'Service',
  isSingle: true,
  fields: [
    { key: 'service', label: 'Service', choices: services, labels: { Combo: 'Visa + Transport' } },
    { key: 'visa_type', label: 'Visa Type', choices: visaTypes, when: hasVisa },
    { key: 'vehicle', label: 'Vehicle Type', choices: vehicles, when: hasVehicle },
    { key: 'passport_no', label: 'Passport No', form: 'capitals' },
    { key: 'pax', label: 'Pax Count', form: 'number', whole: true },
    { key: 'route', label: 'Route / Sector', hint: 'Jeddah - Makkah - Madinah - Jeddah' },
    { key: 'travel_date', label: 'Travel / Execution Date *', form: 'date' },
    { key: 'status', label: 'Status', choices: visaStatuses },
  ],
  sides: { buy: pricedSide('buy', 'Purchase Rate (Buy Cost) *'), sell: pricedSide('sell', 'Selling Price (Client) *') },
  // Visa type and vehicle are both filled in from the start, although the first service is Visa
  // alone. The one that does not apply has to be blanked on saving.
  defaults: () => ({
    service: 'Visa',
    visa_type: visaTypes[0],
    vehicle: vehicles[0],
    pax: '1',
    travel_date: todayText(),
    status: visaStatuses[0],
  }),
  // A Combo with "Umrah eVisa" and a vehicle "Bus" gives the description "Umrah eVisa + Bus" and
  // the category visa; only Transport alone gets the category transport.
  line: (row) => ({
    cat: hasVisa(row) ? 'visa' : 'transport',
    desc: Object.values(soldOf(row)).filter(Boolean).join(' + '),
    detail: dotted(labelled('PP', row.passport_no), row.route, `${paxOf(row)} pax`, displayDate(row.travel_date)),
    qty: paxOf(row),
  }),
}

export const visaTransportForm: DocumentForm = {
  prefix: 'vt_',
  title: 'Visa / Transport',
  headerTitle: 'Client',
  header: [
    { ...headerFields.leadPax, label: 'Client / Passenger Name *', hint: undefined },
    { ...headerFields.leadPhone, label: 'Contact Phone' },
    { ...headerFields.customer, label: 'Customer Account' },
    { ...headerFields.supplier, label: 'Supplier / Transport Co.' },
  ],
  rowKinds: [job],
  // its amounts are kept in its line only
  storedRows: (stored) => [{ ...stored, buy: documentBuyTotal(stored), sell: documentSellTotal(stored) }],
  // Blanks the visa type or vehicle left in the row from a default or an earlier choice of
  // service. The two amounts are set to undefined so that the document holds no second copy beside
  // its line.
  values: ({ rows }) => ({ ...soldOf(rows.own[0]), pax: paxOf(rows.own[0]), buy: undefined, sell: undefined }),
  // Returns the text of the first problem, or undefined when the job may be saved. A selling price
  // of 0 is refused.
  check: ({ header, rows }) => {
    if (!header.lead_pax) return 'Client / Passenger name zaroori hai.'
    return numberIn(rows.own[0].sell) > 0 ? undefined : 'Selling price likhein.'
  },
  notesLabel: 'Notes',
  paidLabel: (isStored) => (isStored ? 'Aur wasooli (optional)' : 'Amount Paid by Client'),
  saveLabel: 'Save & Post Ledger',
  saved: '✅ Save ho gaya — ledger update.',
}

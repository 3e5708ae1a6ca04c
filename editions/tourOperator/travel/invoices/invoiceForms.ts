import { type DataMap, mapsIn } from '#core/database/field.ts'
import { type DocumentForm, headerFields } from '../lineDocuments/documentForm.ts'
import { type DocumentLine, type InvoiceType, invoiceTypes } from '../lineDocuments/lineDocument.ts'
import type { RowField } from '../lineDocuments/rows.ts'
import { invoiceRowKind } from './invoiceRows.ts'

const { date, manualNo, customer, walkIn, consultant, leadPax, leadPhone, supplier } = headerFields
const head = [date, manualNo, customer, walkIn]
const travellerHead = [...head, leadPax, { ...leadPhone, label: 'Lead Pax Phone *' }, consultant]

/** The key that names a row, and what the save says without it. */
const missingName = { pax: 'PAX Name likhein.', vehicle: 'Vehicle Type / Route likhein.', desc: 'Description likhein.' }
type NameKey = keyof typeof missingName

/** A row for an invoice that has only lines, so that an edit starts from its amounts and not from nothing. */
function rowOfLine(type: InvoiceType, name: NameKey, { desc, detail, sup, buy, sell, qty }: DocumentLine): DataMap {
  const named = { [name]: desc, sup, cur_b: 'PKR', cur_s: 'PKR' }
  if (type === 'ticket') return { ...named, basic: buy, sell }
  if (type === 'refund') return { ...named, sup_refund: buy, cust_refund: sell }
  if (type === 'quick') return { ...named, qty, buy_rate: buy / (qty || 1), sell_rate: sell / (qty || 1) }
  return { ...named, buy, sell, ...(type === 'general' && { cust_desc: detail }) }
}

function invoiceForm(
  type: InvoiceType,
  title: string,
  saveLabel: string,
  name: NameKey,
  header: RowField[],
): DocumentForm {
  return {
    prefix: 'inv_',
    type,
    title,
    saveLabel,
    saved: `✅ ${invoiceTypes[type].label} save ho gaya — ledger update.`,
    headerTitle: type === 'general' ? 'Invoice Details' : 'Party Account',
    header,
    rowKinds: [invoiceRowKind(type)],
    leastRows: 1,
    storedRows: (stored) => {
      const rows = mapsIn((stored as DataMap).rows)
      return rows.length > 0 ? rows : stored.lines.map((line) => rowOfLine(type, name, line))
    },
    // A row without a name is never left out in silence: the customer would be billed less than the screen shows.
    check: ({ rows: { rows } }) =>
      rows.length === 0 || rows.some((row) => !row[name]) ? missingName[name] : undefined,
    values: ({ header, rows: { rows } }) => (name === 'pax' ? { lead_pax: header.lead_pax || rows[0].pax } : {}),
  }
}

export const invoiceForms: Record<InvoiceType, DocumentForm> = {
  ticket: invoiceForm('ticket', 'Ticket Voucher Details', 'Save Voucher', 'pax', [...head, consultant]),
  refund: {
    ...invoiceForm('refund', 'Return / Refund Ticket Details', 'Save Voucher', 'pax', [...head, consultant]),
    note: () =>
      'Refund posting: Ticket Revenue Dr / Customer Cr (customer ko wapsi) • Supplier Dr / Cost Cr (supplier se wapsi). Farq = agency charges (profit).',
  },
  visa: invoiceForm('visa', 'Visa Processing Voucher Details', 'Save Visa Voucher', 'pax', travellerHead),
  transport: invoiceForm(
    'transport',
    'Transport Processing Voucher Details',
    'Save Transport Voucher',
    'vehicle',
    travellerHead,
  ),
  general: invoiceForm('general', 'Entry General Invoice', 'Save Invoice', 'desc', [
    { ...date, label: 'Invoice Date *' },
    ...head.slice(1),
    { ...leadPhone, label: 'Phone', hint: 'Phone No' },
    supplier,
    consultant,
  ]),
  quick: invoiceForm('quick', 'Quick Invoice Voucher', 'Save Voucher', 'desc', [...head, supplier]),
}

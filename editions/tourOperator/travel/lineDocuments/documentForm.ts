import { type DataMap, mapsIn } from '#core/database/field.ts'
import { trimmed } from '#core/formats/texts.ts'
import type { AgencySettings } from '../../access/settings.ts'
import type { DocumentPrefix } from './documentFamilies.ts'
import type { DocumentLine, LineDocument } from './lineDocument.ts'
import {
  fieldsOf,
  isFilled,
  lineOf,
  newRow,
  openRow,
  priceRefusal,
  type Row,
  type RowField,
  type RowKind,
  storedRow,
  textsOf,
} from './rows.ts'

/** All that is typed into a document's form. */
export interface Entries {
  header: Row
  /** by the key of their kind */
  rows: Readonly<Record<string, readonly Row[]>>
}

/** The key of a single row whose fields are keys of the document itself. */
export const ownRow = 'own'

/** A kind of document, as the editor draws and saves it. */
export interface DocumentForm {
  prefix: DocumentPrefix
  type?: string
  title: string
  headerTitle: string
  header: readonly RowField[]
  rowKinds: readonly RowKind[]
  /** so many rows of each kind cannot be removed */
  leastRows?: number
  /** where they are not simply under the kind's key */
  storedRows?: (stored: LineDocument) => readonly object[]
  /** Both get the filled rows only. */
  check: (entries: Entries) => string | undefined
  /** keys that are worked out; undefined leaves a key out */
  values?: (entries: Entries) => DataMap
  /** shown above the totals */
  note?: (entries: Entries) => string | undefined
  notesLabel?: string
  /** the label of the money taken now, for a form that always asks for it */
  paidLabel?: (isStored: boolean) => string
  saveLabel: string
  saved: string
}

export const headerFields = {
  date: { key: 'date', label: 'Entry Date *', form: 'entryDay' },
  manualNo: { key: 'manual_no', label: 'Manual Voucher #', hint: 'Voucher number' },
  customer: { key: 'customer_id', label: 'Customer Account *', form: 'customer' },
  walkIn: {
    key: 'customer_name',
    label: 'Customer Name (walk-in)',
    form: 'walkIn',
    hint: 'Walk-in Customer',
    when: (header) => !header.customer_id,
  },
  consultant: { key: 'consultant', label: 'Consultant', form: 'consultant', hint: 'Select' },
  leadPax: { key: 'lead_pax', label: 'Lead Pax *', form: 'capitals', hint: 'Lead passenger name' },
  leadPhone: { key: 'lead_phone', label: 'Lead Pax Phone', hint: 'Phone number' },
  supplier: { key: 'supplier_id', label: 'Supplier Account', form: 'supplier' },
} satisfies Record<string, RowField>

const picked = (row: Row, keys: readonly string[]): Row => Object.fromEntries(keys.map((key) => [key, row[key] ?? '']))
const headerOf = (form: DocumentForm, row: Row) => picked(row, ['notes', ...form.header.map(({ key }) => key)])

function storedRowsOf(form: DocumentForm, kind: RowKind, stored: LineDocument): readonly object[] {
  const rows = form.storedRows?.(stored) ?? (kind.key === ownRow ? [stored] : mapsIn((stored as DataMap)[kind.key]))
  if (kind.key !== ownRow) return rows
  const keys = new Set(['buy_fx', 'sell_fx', ...fieldsOf(kind).map(({ key }) => key)])
  return rows.map((row) =>
    Object.fromEntries(Object.entries(row).filter(([key, value]) => keys.has(key) && value !== '')),
  )
}

export function openEntries(form: DocumentForm, stored?: LineDocument): Entries {
  const rowsOf = (kind: RowKind) => {
    const rows = stored ? storedRowsOf(form, kind, stored).map((row) => openRow(kind, row)) : []
    const needsOne = !stored || kind.isSingle || !kind.sides || form.leastRows
    return rows.length === 0 && needsOne ? [newRow(kind)] : rows
  }
  return {
    header: headerOf(form, stored ? textsOf(stored) : {}),
    rows: Object.fromEntries(form.rowKinds.map((kind) => [kind.key, rowsOf(kind)])),
  }
}

/** What was typed into one form, laid over the defaults of another. */
export function carryOver({ header, rows }: Entries, form: DocumentForm): Entries {
  const typed = (row: Row) => Object.fromEntries(Object.entries(row).filter(([, text]) => text !== ''))
  const carried = (kind: RowKind) => rows[kind.key].map((row) => ({ ...newRow(kind), ...typed(row) }))
  return {
    header: { ...headerOf(form, header), ...header },
    rows: Object.fromEntries(form.rowKinds.map((kind) => [kind.key, carried(kind)])),
  }
}

/** The rows that the form shows: a kind with a single row may have more, carried over from another form. */
export const shownRows = (kind: RowKind, { rows }: Entries): readonly Row[] =>
  kind.isSingle ? rows[kind.key].slice(0, 1) : rows[kind.key]

/** The values to save, or why they cannot be. */
export function composeDocument(
  form: DocumentForm,
  entries: Entries,
  settings: AgencySettings,
): string | (DataMap & { lines: DocumentLine[] }) {
  const header = trimmed(headerOf(form, entries.header))
  const filled = (kind: RowKind) =>
    shownRows(kind, entries)
      .filter((row) => kind.isSingle || isFilled(kind, row))
      .map(trimmed)
  const kept: Entries = { header, rows: Object.fromEntries(form.rowKinds.map((kind) => [kind.key, filled(kind)])) }
  const all = form.rowKinds.flatMap((kind) => kept.rows[kind.key].map((row) => ({ kind, row })))
  const refusal = form.check(kept) ?? all.map(({ kind, row }) => priceRefusal(kind, row, settings)).find(Boolean)
  if (refusal) return refusal
  const values: DataMap = { ...header, ...(header.customer_id && { customer_name: '' }) }
  for (const kind of form.rowKinds) {
    const rows = kept.rows[kind.key].map((row) => storedRow(kind, { ...row, ...kind.follow?.(row, '') }, settings))
    Object.assign(values, kind.key === ownRow ? rows[0] : { [kind.key]: rows })
  }
  const lines = all
    .filter(({ kind }) => kind.sides)
    .map(({ kind, row }) => lineOf(kind, { sup: header.supplier_id ?? '', ...row }, settings))
  return { ...values, type: form.type, ...form.values?.(kept), lines }
}

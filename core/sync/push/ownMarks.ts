import { type Collection, type Fields, isDocCollection, isRemoved } from '../../database/documents/collections.ts'
import { asMap, parseMap } from '../../database/field.ts'
import { installId } from '../../database/installId.ts'
import type { OutboxEntry } from '../../database/outbox.ts'
import type { Tx } from '../../database/Tx.ts'
import { halfPaisa } from '../../formats/tolerances.ts'
import { asMarks, type Edits, fieldOf, laterEdits, type Marks, marksText, takeFields } from '../marks.ts'
import { readPosition } from '../position.ts'
import { outboxKey, type PulledDoc, type SyncWrite } from '../protocol.ts'
import { isEditable, sentForm, sumsOf, syncedRecords } from '../syncedRecords.ts'
import { joinsStoresKey, positionKey, sentToKey } from '../syncKeys.ts'
import {
  addToTotal,
  lastOf,
  laterTotals,
  mergeTotals,
  onceTotal,
  sumOfTotals,
  type Totals,
  totalName,
  withoutOld,
} from '../totals.ts'

/*
 * A device keeps the marks of each record, for another store that has another version of it.
 */

const positionAt = (tx: Tx, syncUser: string) => readPosition(parseMap(tx.getPreference(positionKey(syncUser)) ?? '{}'))

/** What a store that this device turned to has not heard of, with the values of those fields. */
interface Unheard extends Marks {
  set: Fields
}

interface KnownMarks {
  marks: Marks
  more: Unheard
}

function readMarks(tx: Tx, col: string, uid: string): KnownMarks & { isStored: boolean } {
  const [row] = tx.query('SELECT marks, more FROM marks WHERE col = ? AND uid = ?', col, uid)
  const more = parseMap(row?.more)
  return {
    isStored: row !== undefined,
    marks: asMarks(parseMap(row?.marks)),
    more: { ...asMarks(more), set: asMap(more.set) },
  }
}

function saveMarks(tx: Tx, col: string, uid: string, { marks, more }: KnownMarks): void {
  const [text, newer] = [marksText(marks), marksText(more) && JSON.stringify(more)]
  if (text || newer) tx.query('REPLACE INTO marks (col, uid, marks, more) VALUES (?, ?, ?, ?)', col, uid, text, newer)
  else tx.query('DELETE FROM marks WHERE col = ? AND uid = ?', col, uid)
}

/** Whether this device has marks of any record of this kind: of most bills and their lines there are none. */
export const hasMarksOf = (tx: Tx, col: Collection): boolean =>
  tx.query('SELECT 1 FROM marks WHERE col = ? LIMIT 1', col).length > 0

/** A record as it is here; only its removal where it is gone. */
function recordHere(tx: Tx, col: Collection, uid: string): Fields {
  const gone = { uid, deleted: true }
  if (isDocCollection(col)) return tx.getDoc(col, uid)?.data ?? gone
  const records = syncedRecords[col]
  const record = tx.find(records.table, 'uid' as 'id', uid)
  return record ? sentForm(records, record, tx.now) : gone
}

/** The fields that edits are about. What was removed or entered again since counts as a whole. */
export const editedOf = (set: Fields, edits: Edits): Fields =>
  'removed' in edits ? set : Object.fromEntries(Object.keys(edits).map((name) => [fieldOf(name), set[fieldOf(name)]]))

/**
 * What this device knows to be in a record's figures, and the store has not heard of. Nothing where the totals do not explain in
 * what the two differ: the store's figures may have all of it in them.
 */
function unheardTotals(tx: Tx, col: Collection, uid: string, { marks, more }: KnownMarks, data: Fields, there: Totals) {
  const all = mergeTotals(mergeTotals(marks.totals, more.totals), there)
  const unheard = withoutOld(laterTotals(all, there), all)
  if (isDocCollection(col) || Object.keys(unheard).length === 0) return {}
  const { table, sums } = syncedRecords[col]
  const here = tx.find(table, 'uid' as 'id', uid) as Fields | undefined
  const rest = (record: Fields, totals: Totals, name: string) =>
    Number(record[name] ?? 0) - sumOfTotals(withoutOld(totals, all), name)
  const isExplained = (name: string) => Math.abs(rest(here!, marks.totals, name) - rest(data, there, name)) < halfPaisa
  return !here || sums.every(isExplained) ? unheard : {}
}

/** Call it before a pulled record is stored: it will be that of the store, and so are its marks. */
export function pullMarks(tx: Tx, col: Collection, uid: string, pulled: Pick<PulledDoc, 'data' | 'marks'>): void {
  const marks = asMarks(pulled.marks)
  const stored = readMarks(tx, col, uid)
  const { isStored, marks: known, more } = stored
  if (!isStored && !marksText(marks)) return
  const totals = unheardTotals(tx, col, uid, stored, pulled.data, marks.totals)
  const here = laterEdits(known.edits, marks.edits)
  const edits = { ...laterEdits(more.edits, { ...marks.edits, ...here }), ...here }
  const set = Object.keys(edits).length > 0 ? takeFields(more.set, recordHere(tx, col, uid), Object.keys(here)) : {}
  saveMarks(tx, col, uid, { marks, more: { totals, edits, set } })
}

/** Whether this device may know what another store lacks of a record that it has. */
export const joinsStores = (tx: Tx) => tx.getPreference(joinsStoresKey) === true

/** A record for an upload, with its marks. With `joins` it brings all that this device has heard of. */
export function withMarks(tx: Tx, write: SyncWrite, joins: boolean): SyncWrite {
  const { col, id, set = {} } = write
  const { marks, more } = readMarks(tx, col, id)
  if (!joins) return marksText(marks) ? { ...write, marks } : write
  const edits = laterEdits(more.edits, marks.edits)
  const all = { totals: mergeTotals(marks.totals, more.totals), edits: { ...marks.edits, ...edits } }
  // An edit brings nothing back that somebody else has removed.
  const whole = isRemoved(set) && !edits.removed ? set : takeFields(set, more.set, Object.keys(edits))
  const joined = { ...write, set: whole, marks: all, joins: true, onlyIfMissing: true } as const
  if (isRemoved(whole)) return { ...joined, marks: { edits: all.edits } }
  const added = (name: string) => sumOfTotals(all.totals, name) - sumOfTotals(marks.totals, name)
  const figures = sumsOf(col).map((name) => [name, Number(set[name] ?? 0) + added(name)])
  return { ...joined, set: { ...whole, ...Object.fromEntries(figures) } }
}

interface SentTo {
  /** the store to which changes go */
  store: string
  /** those before it, each with the last row that it may have had without an answer */
  before: [store: string, upTo: number][]
}

const readSentTo = (tx: Tx): SentTo => ({
  store: '',
  before: [],
  ...(parseMap(tx.getPreference(sentToKey) ?? '{}') as Partial<SentTo>),
})

/** The store that may have counted a change already, which was sent `times` before. */
const storeBefore = (tx: Tx, { id, payload }: OutboxEntry, times: number): string | undefined =>
  // Of a change that came with a backup nobody knows that.
  times > 0 && !('origin' in parseMap(payload || '{}'))
    ? readSentTo(tx).before.find(([, upTo]) => id <= upTo)?.[0]
    : undefined

/** Call it before a change is sent. */
export function noteTarget(tx: Tx, syncUser: string): void {
  const store = positionAt(tx, syncUser)?.countsAs ?? ''
  const { store: known, before } = readSentTo(tx)
  if (store === known) return
  const [tried] = tx.query('SELECT min(id) AS first, max(id) AS last FROM pending_sync WHERE attempts > 0')
  const places = [...before, [known, Number(tried.last)] as const].filter(([, upTo]) => upTo >= Number(tried.first))
  tx.setPreference(sentToKey, JSON.stringify({ store, before: tried.last ? places : [] }))
}

/** Whether a change leaves nothing of the record: an edit alone does not say whether it was only moved to the deleted ones. */
const removes = ({ set = {}, base = set }: SyncWrite) => isRemoved(base)

/** The fields that a change has edited; none where it made the record. */
function editedFields(write: SyncWrite): string[] {
  const { col, set = {}, changed, onlyIfMissing, creates = onlyIfMissing, edit, items = {} } = write
  const isField = (key: string) => isEditable(col, key)
  if (removes(write) || (isDocCollection(col) && !edit && !creates)) return ['removed']
  if (changed) return changed.filter(isField)
  if (creates || set.billNumber || col === 'sale_items') return []
  return Object.keys(set)
    .filter(isField)
    .flatMap((key) => items[key]?.map((id) => `${key}#${id}`) ?? [key])
}

export interface Taken {
  /** the target that has a change now */
  by: string
  /** it had not had it before, and took all of it */
  isNew: boolean
  /** how old the change was when it was sent: the answer may have come much later */
  age: number
}

/** A store has taken these changes: so they are in this device's marks, until it hears from there. */
export function noteTaken(tx: Tx, writes: readonly SyncWrite[], row: OutboxEntry, taken: Taken): void {
  const { by: syncUser, age, isNew } = taken
  const { origin } = parseMap(row.payload || '{}')
  // What it has had before may have been counted by a store that a restored backup does not know.
  if (!isNew && origin) return
  const device = String(origin ?? installId(tx))
  const position = positionAt(tx, syncUser)
  const store = storeBefore(tx, row, row.attempts - 1) || position?.countsAs
  if (!store || !position) return
  const [name, number] = row.once
    ? onceTotal(row.once, outboxKey('', row.id, row.createdAt))
    : [totalName(device, store), row.id]
  const edit = [position.at - age, device.slice(0, 6), row.id] as const
  for (const write of writes) {
    const { col, id, inc } = write
    const { marks, more } = readMarks(tx, col, id)
    const isCounted = inc && sumsOf(col).length > 0 && (isNew || number > lastOf(marks.totals, name))
    const edits: Edits = Object.fromEntries(isNew ? editedFields(write).map((key) => [key, edit]) : [])
    if (!isCounted && Object.keys(edits).length === 0) continue
    if (removes(write)) tx.query('INSERT OR IGNORE INTO removals (col, uid) VALUES (?, ?)', col, id)
    const totals = isCounted ? addToTotal(marks.totals, name, inc, number) : marks.totals
    saveMarks(tx, col, id, { marks: { totals, edits: { ...marks.edits, ...edits } }, more })
  }
}

/** An edit says which ones its user had seen of the same fields: it is later than those, whatever the clocks say. */
export function withSeen(tx: Tx, write: SyncWrite): SyncWrite {
  if (!write.changed) return write
  const known = Object.entries(readMarks(tx, write.col, write.id).marks.edits)
  const seen = known.filter(([name]) => write.changed!.includes(name))
  return seen.length > 0 ? { ...write, marks: { ...write.marks, edits: Object.fromEntries(seen) } } : write
}

/** A change that another store may have counted says so, and what was in the total before. */
export function withFirst(tx: Tx, writes: SyncWrite[], row: OutboxEntry): SyncWrite[] {
  const store = storeBefore(tx, row, row.attempts)
  if (!store) return writes
  const name = totalName(installId(tx), store)
  return writes.map((write) => {
    const { col, id } = write
    if (sumsOf(col).length === 0) return write
    const { marks, more } = readMarks(tx, col, id)
    const { [name]: total } = mergeTotals(marks.totals, more.totals)
    const before = total && { marks: { ...write.marks, totals: { [name]: total } } }
    return { ...write, first: [store, row.id], ...before }
  })
}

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
import { joinsStoresKey, positionKey, seriesKey } from '../syncKeys.ts'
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

/** All that this device has heard of. What the store has not heard goes further than what it has. */
const allTotals = ({ marks, more }: KnownMarks): Totals => mergeTotals(more.totals, marks.totals)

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
function unheardTotals(tx: Tx, col: Collection, uid: string, known: KnownMarks, data: Fields, there: Totals) {
  const all = mergeTotals(allTotals(known), there)
  const unheard = withoutOld(laterTotals(all, there), all)
  if (isDocCollection(col) || Object.keys(unheard).length === 0) return {}
  const { table, sums } = syncedRecords[col]
  const here = tx.find(table, 'uid' as 'id', uid) as Fields | undefined
  const rest = (record: Fields, totals: Totals, name: string) =>
    Number(record[name] ?? 0) - sumOfTotals(withoutOld(totals, all), name)
  const isExplained = (name: string) =>
    Math.abs(rest(here!, known.marks.totals, name) - rest(data, there, name)) < halfPaisa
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

/** Whether an upload brings something that this device has heard of, and no longer has itself. */
export const keepsAside = (tx: Tx): boolean => tx.query("SELECT 1 FROM marks WHERE more != '' LIMIT 1").length > 0

/** A record for an upload, with its marks. With `joins` it brings all that this device has heard of. */
export function withMarks(tx: Tx, write: SyncWrite, joins: boolean): SyncWrite {
  const { col, id, set = {} } = write
  const { marks, more } = readMarks(tx, col, id)
  if (!joins) return marksText(marks) ? { ...write, marks } : write
  const edits = laterEdits(more.edits, marks.edits)
  const all = { totals: allTotals({ marks, more }), edits: { ...marks.edits, ...edits } }
  // An edit brings nothing back that somebody else has removed.
  const whole = isRemoved(set) && !edits.removed ? set : takeFields(set, more.set, Object.keys(edits))
  const joined = { ...write, set: whole, marks: all, joins: true, onlyIfMissing: true } as const
  if (isRemoved(whole)) return { ...joined, marks: { edits: all.edits } }
  const added = (name: string) => sumOfTotals(all.totals, name) - sumOfTotals(marks.totals, name)
  const figures = sumsOf(col).map((name) => [name, Number(set[name] ?? 0) + added(name)])
  return { ...joined, set: { ...whole, ...Object.fromEntries(figures) } }
}

/** The series of the changes that go to a target: it bears the number of its first one. */
export function seriesOf(tx: Tx, syncUser: string, next: number): number {
  const key = seriesKey(syncUser)
  const known = tx.getPreference(key)
  if (known === undefined) tx.setPreference(key, next)
  return Number(known ?? next)
}

/** The device that made a change: one that came with a backup may be another's. */
export const deviceOf = (tx: Tx, { payload }: OutboxEntry) => String(parseMap(payload || '{}').origin ?? installId(tx))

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
  const position = positionAt(tx, syncUser)
  if (!position) return
  const device = deviceOf(tx, row)
  const [name, number] = row.once
    ? onceTotal(row.once, outboxKey('', row.id, row.createdAt))
    : [totalName(device, row.series), row.id]
  const edit = [position.at - age, device.slice(0, 6), row.id] as const
  for (const write of writes) {
    const { col, id, inc } = write
    const { marks, more } = readMarks(tx, col, id)
    const isCounted = inc && (isNew || number > lastOf(marks.totals, name))
    const edits: Edits = Object.fromEntries(isNew ? editedFields(write).map((key) => [key, edit]) : [])
    if (!isCounted && Object.keys(edits).length === 0) continue
    if (removes(write)) tx.query('INSERT OR IGNORE INTO removals (col, uid) VALUES (?, ?)', col, id)
    const counted = (totals: Totals) => (isCounted ? addToTotal(totals, name, inc, number) : totals)
    const unheard = name in more.totals ? counted(more.totals) : more.totals
    const there = { totals: counted(marks.totals), edits: { ...marks.edits, ...edits } }
    saveMarks(tx, col, id, { marks: there, more: { ...more, totals: unheard } })
  }
}

/** An edit says which ones its user had seen of the same fields: it is later than those, whatever the clocks say. */
export function withSeen(tx: Tx, write: SyncWrite): SyncWrite {
  if (!write.changed) return write
  const known = Object.entries(readMarks(tx, write.col, write.id).marks.edits)
  const seen = known.filter(([name]) => write.changed!.includes(name))
  return seen.length > 0 ? { ...write, marks: { ...write.marks, edits: Object.fromEntries(seen) } } : write
}

/** A change in figures says to which series it belongs, and what that has come to before: the store may have lost some of it. */
export function withSeries(tx: Tx, write: SyncWrite, row: OutboxEntry): SyncWrite {
  const { col, id, inc, marks } = write
  if (row.once || !inc) return write
  const name = totalName(deviceOf(tx, row), row.series)
  const { [name]: total } = allTotals(readMarks(tx, col, id))
  return { ...write, series: row.series, ...(total && { marks: { ...marks, totals: { [name]: total } } }) }
}

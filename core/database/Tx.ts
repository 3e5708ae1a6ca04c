import type { StoredDoc } from './documents/docFamily.ts'
import { type DocRow, keyRange, readDocRow } from './documents/docQueries.ts'
import type { Families } from './documents/Families.ts'
import { addToTally, Postings, type TallyRow } from './documents/tallies.ts'
import type { Row, Sqlite } from './files/sqlite.ts'
import { memoize } from './memoize.ts'
import type { RecordTable, SqlValue } from './recordTable.ts'
import { type Source, timedKey } from './source.ts'

/** What a transaction did to one row, as the page's lists take it in. No row: it is gone. */
export interface Change {
  /** for a document the name of its family */
  table: string
  /** the row's id, or the uid of a document, or the name of a preference */
  key: number | string
  row?: unknown
}

export interface Changes {
  rows: Change[]
  /** tables in which so much changed that the page reads them again */
  again: string[]
  /** whether something now waits to be sent */
  queued: boolean
}

export type PreferenceValue = string | number | boolean | string[]

/** More changed rows than this are read again by the page instead of being sent one by one. */
const mostRows = 2_000
/** A table with this few changes is still patched, so that a large import of goods does not reload all bills. */
const fewRows = 100

/** The only writer of the shop's data. Everything done through one `Tx` is stored together or not at all. */
export class Tx {
  readonly now: number
  readonly families: Families
  /** set by `onlyOnce` */
  once?: { key: string; deed: string }
  /** what the log has to say of the changes so far: see `toldChanges.ts` */
  readonly told: { text: string; isCost: boolean }[] = []
  private readonly database: Sqlite
  private readonly source: Source
  private readonly changed = new Map<string, Change>()
  private readonly again = new Set<string>()
  private queuedRows = false
  private isQuiet = false
  private newDocs = 0

  constructor(database: Sqlite, source: Source, families: Families) {
    this.families = families
    this.database = database
    this.source = source
    this.now = source.now()
  }

  newUid(): string {
    return this.source.newUid()
  }

  /** The key of a new document of the family with this prefix. */
  newDocId(prefix = ''): string {
    return timedKey(prefix, this.now, this.newUid(), this.newDocs++)
  }

  /** The rows of any SELECT. */
  query<T = Row>(sql: string, ...params: SqlValue[]): T[] {
    return this.database.all<T>(sql, ...params)
  }

  get<R extends { id: number }>(table: RecordTable<R>, id: number): R | undefined {
    return this.find(table, 'id', id)
  }

  /** The first record whose column has this value. */
  find<R extends { id: number }>(table: RecordTable<R>, column: string & keyof R, value: SqlValue): R | undefined {
    const row = this.query(`SELECT * FROM \`${table.name}\` WHERE \`${column}\` = ? LIMIT 1`, value)[0]
    return row && table.read(row)
  }

  /** The records whose column has this value, in storage order. */
  list<R extends { id: number }>(table: RecordTable<R>, column: string & keyof R, value: SqlValue): R[] {
    return this.query(`SELECT * FROM \`${table.name}\` WHERE \`${column}\` = ? ORDER BY id`, value).map(table.read)
  }

  /** Adds a record and gives it back with its id. One that has an id takes the place of the row with that id. */
  insert<R extends { id: number }>(table: RecordTable<R>, record: R): R {
    const { sql, columns } = record.id ? replacing(table) : inserting(table)
    const id = this.query<{ id: number }>(sql, ...columns.map((column) => table.toSql(column, record)))[0].id
    const stored = { ...record, id }
    this.note(table.name, id, stored)
    return stored
  }

  /** Changes the given fields of a stored record and gives the record as it is now; none when it is gone. */
  update<R extends { id: number }>(table: RecordTable<R>, id: number, values: Partial<R>): R | undefined {
    const columns = Object.keys(values).filter((column) => column !== 'id' && column in table.fields)
    if (columns.length === 0) return this.get(table, id)
    const sql = `UPDATE \`${table.name}\` SET ${columns.map((column) => `\`${column}\` = ?`).join()} WHERE id = ? RETURNING *`
    const row = this.query(sql, ...columns.map((column) => table.toSql(column, values as R)), id)[0]
    if (!row) return undefined
    const stored = table.read(row)
    this.note(table.name, id, stored)
    return stored
  }

  remove<R extends { id: number }>(table: RecordTable<R>, id: number): void {
    this.query(`DELETE FROM \`${table.name}\` WHERE id = ?`, id)
    this.note(table.name, id)
  }

  getDoc(collection: string, uid: string): StoredDoc | undefined {
    return this.docs('SELECT * FROM `docs` WHERE `col` = ? AND `uid` = ?', collection, uid)[0]
  }

  /** The documents of a collection whose keys begin with the prefix, oldest change first. */
  listDocs(collection: string, prefix = ''): StoredDoc[] {
    const [rows, ...values] = keyRange(collection, prefix)
    return this.docs(`SELECT * ${rows} ORDER BY updatedAt`, ...values)
  }

  /** Stores a document exactly as given. Use `upsertDoc` to merge it and queue it for sync. */
  putDoc(doc: StoredDoc): void {
    this.beforeDocChange(doc.collection, doc.uid, doc)
    // The row keeps its id: the page may be reading the family by row ids just now.
    this.query(
      `INSERT INTO docs (col, uid, data, updatedAt) VALUES (?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET data = excluded.data, updatedAt = excluded.updatedAt`,
      doc.collection,
      doc.uid,
      JSON.stringify(doc.data),
      doc.updatedAt,
    )
  }

  removeDoc(collection: string, uid: string): void {
    this.beforeDocChange(collection, uid)
    this.query('DELETE FROM `docs` WHERE `col` = ? AND `uid` = ?', collection, uid)
  }

  getPreference(key: string): PreferenceValue | undefined {
    const row = this.query<{ value: string }>('SELECT value FROM prefs.preferences WHERE key = ?', key)[0]
    return row && JSON.parse(row.value)
  }

  /** Stores a preference in the same transaction; none removes it. */
  setPreference(key: string, value: PreferenceValue | undefined): void {
    if (value === undefined) this.query('DELETE FROM prefs.preferences WHERE key = ?', key)
    else this.query('REPLACE INTO prefs.preferences (key, value) VALUES (?, ?)', key, JSON.stringify(value))
    this.note('preferences', key, value)
  }

  /** Empties a table of the shop's data. */
  clear(table: string): void {
    this.query(`DELETE FROM \`${table}\``)
    this.readAgain(table)
    if (table === 'docs') this.clear('tallies')
  }

  /**
   * The page reads this table again after the commit instead of taking each changed row. Documents are named by their
   * family, by `docsTable(collection)`, or all together as `docs`.
   */
  readAgain(table: string): void {
    this.again.add(table)
  }

  /** Sends the page none of this transaction's changed rows; the caller has it read their tables later. */
  keepQuiet(): void {
    this.isQuiet = true
  }

  /** Notes that the outbox has a new row, so that a sync run follows. */
  noteQueued(): void {
    this.queuedRows = true
  }

  changes(): Changes {
    const rows = [...this.changed.values()].filter((change) => !this.again.has(change.table))
    if (rows.length <= mostRows) return { rows, again: [...this.again], queued: this.queuedRows }
    const crowded = new Set<string>()
    for (const [table, changes] of Map.groupBy(rows, (change) => change.table))
      if (table !== 'preferences' && changes.length > fewRows) crowded.add(table)
    return {
      rows: rows.filter((change) => !crowded.has(change.table)),
      again: [...this.again, ...crowded],
      queued: this.queuedRows,
    }
  }

  private docs(sql: string, ...params: SqlValue[]): StoredDoc[] {
    return this.query<DocRow>(sql, ...params).map(readDocRow)
  }

  /** Notes the change for the page, and swaps the postings of the stored version for those of the new one. */
  private beforeDocChange(collection: string, uid: string, doc?: StoredDoc): void {
    const family = this.families.of(collection, uid)
    if (!family) return
    this.note(family.name, uid, family.load === 'onDemand' ? undefined : doc)
    if (!family.post) return
    const postings = new Postings()
    postings.add(family, this.getDoc(collection, uid), -1)
    postings.add(family, doc)
    for (const posting of postings.rows()) {
      const [book, key] = posting
      const row: TallyRow = [book, key, addToTally(this.database, posting)]
      this.note('tallies', JSON.stringify([book, key]), row)
    }
  }

  private note(table: string, key: number | string, row?: unknown): void {
    // The page only counts the outbox, it never shows its rows.
    const isHeard = table !== 'pending_sync' && !(this.isQuiet && table !== 'preferences')
    if (isHeard) this.changed.set(`${table}/${key}`, { table, key, row })
  }
}

type Columns = Pick<RecordTable, 'name' | 'columns'>

function insertStatement(verb: 'INSERT' | 'REPLACE', { name, columns }: Columns) {
  const names = columns.map((column) => `\`${column}\``).join()
  return { columns, sql: `${verb} INTO \`${name}\` (${names}) VALUES (${columns.map(() => '?').join()}) RETURNING id` }
}

const inserting = memoize(({ name, columns }: Columns) =>
  insertStatement('INSERT', { name, columns: columns.slice(1) }),
)
const replacing = memoize((table: Columns) => insertStatement('REPLACE', table))

import { inTransaction, type Sqlite } from '../files/sqlite.ts'
import type { Tx } from '../Tx.ts'
import { type DocFamily, isLive, type StoredDoc } from './docFamily.ts'
import { allDocsOf } from './docPieces.ts'
import type { Families } from './Families.ts'

// Tallies are the sums of what documents post: stock by item, balance by party. They are derived from the documents and
// never synced. They count in whole thousandths, so that taking a posting back leaves no rounding error.

export type TallyRow = [book: string, key: string, thousandths: number]

export const fromThousandths = (thousandths: number): number => thousandths / 1000

/** Postings added up by book and key. */
export class Postings {
  private readonly books = new Map<string, Map<string, number>>()

  /** Adds what the document posts; the sign -1 takes it back. */
  add(family: DocFamily, doc: StoredDoc | undefined, sign: 1 | -1 = 1): void {
    if (!doc || !isLive(doc)) return
    family.post?.(family.read(doc), (book, key, amount) => {
      const thousandths = Math.sign(amount) * Math.round(Math.abs(amount) * 1000)
      // An absurd amount in one document could never be taken back exactly and would spoil the sum for good.
      if (!Number.isSafeInteger(thousandths)) return
      const sums = this.books.get(book) ?? new Map<string, number>()
      this.books.set(book, sums.set(key, (sums.get(key) ?? 0) + sign * thousandths))
    })
  }

  rows(): TallyRow[] {
    return [...this.books].flatMap(([book, sums]) =>
      [...sums].filter(([, sum]) => sum !== 0).map(([key, sum]): TallyRow => [book, key, sum]),
    )
  }
}

/** Adds to a stored sum and gives the new one. A sum of zero has no row. */
export function addToTally(database: Sqlite, [book, key, thousandths]: TallyRow): number {
  const sql = 'INSERT INTO tallies VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET n = n + excluded.n RETURNING n'
  const [{ n }] = database.all<{ n: number }>(sql, book, key, thousandths)
  if (n === 0) database.all('DELETE FROM tallies WHERE book = ? AND key = ?', book, key)
  return n
}

/** One sum as it is now, with this transaction's own writes. */
export function tally(tx: Tx, book: string, key: string): number {
  const [row] = tx.query<{ n: number }>('SELECT n FROM tallies WHERE book = ? AND key = ?', book, key)
  return fromThousandths(row?.n ?? 0)
}

/** The sums of a book that are not zero, by key; with `keyStart` only those whose keys begin with it. */
export function talliesOf(tx: Tx, book: string, keyStart = ''): Map<string, number> {
  const sql = 'SELECT key, n FROM tallies WHERE book = ? AND key >= ? AND key < ?'
  const rows = tx.query<{ key: string; n: number }>(sql, book, keyStart, `${keyStart}\u{10FFFF}`)
  return new Map(rows.map(({ key, n }) => [key, fromThousandths(n)]))
}

/** All rows as JSON text. */
export function readTallies(database: Sqlite): string {
  const sql = 'SELECT json_group_array(json_array(book, key, CAST(n AS INTEGER))) AS rows FROM tallies'
  return database.all<{ rows: string }>(sql)[0].rows
}

/** The next `prepareTallies` counts everything again. */
export const dropTallies = (database: Sqlite): void =>
  database.exec('DROP TABLE IF EXISTS tallies; DROP TABLE IF EXISTS tally_rules')

/** Counts the tallies from the documents when the file has none, or has them by other rules. */
export function prepareTallies(database: Sqlite, families: Families): void {
  const posting = families.all.filter((family) => family.post)
  const rules = JSON.stringify(posting.map(({ name, postVersion }) => `${name}@${postVersion}`).sort())
  const hasRules = database.all("SELECT 1 FROM sqlite_master WHERE name = 'tally_rules'").length > 0
  if (hasRules && database.all('SELECT rules FROM tally_rules')[0]?.rules === rules) return
  inTransaction(database, () => {
    dropTallies(database)
    database.exec(`
      CREATE TABLE tallies (book TEXT NOT NULL, key TEXT NOT NULL, n REAL NOT NULL, PRIMARY KEY (book, key)) WITHOUT ROWID;
      CREATE TABLE tally_rules (rules TEXT NOT NULL)`)
    const postings = new Postings()
    for (const family of posting) for (const doc of allDocsOf(database, family)) postings.add(family, doc)
    for (const row of postings.rows()) addToTally(database, row)
    database.all('INSERT INTO tally_rules VALUES (?)', rules)
  })
}

/** For tests: where the stored tallies differ from a plain recount of the documents. Empty when all is well. */
export function wrongTallies(tx: Tx): TallyRow[] {
  const recount = new Postings()
  for (const family of tx.families.all.filter((family) => family.post))
    for (const doc of tx.listDocs(family.collection, family.prefix).filter(family.has)) recount.add(family, doc)
  const differences = new Map(recount.rows().map((row) => [JSON.stringify(row.slice(0, 2)), -row[2]]))
  for (const { book, key, n } of tx.query('SELECT * FROM tallies')) {
    const name = JSON.stringify([book, key])
    differences.set(name, (differences.get(name) ?? 0) + Number(n))
  }
  return [...differences].filter(([, by]) => by !== 0).map(([name, by]) => [...JSON.parse(name), by] as TallyRow)
}

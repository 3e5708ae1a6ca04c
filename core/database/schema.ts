import { expenses } from '../closing/expense.ts'
import { customers, suppliers } from '../khata/party.ts'
import { products } from '../products/product.ts'
import { stockMoves } from '../products/stock/stockMove.ts'
import { rentalBookings } from '../rentals/rentalBooking.ts'
import { saleItems, sales } from '../sales/sale.ts'
import { docIndexes } from './documents/docQueries.ts'
import { inTransaction, type Sqlite, userVersion } from './files/sqlite.ts'
import { outbox } from './outbox.ts'
import { nameKeySql, type RecordTable } from './recordTable.ts'

/** A new column needs no new version, only a changed meaning or form of what is stored. */
export const schemaVersion = 6

// Seen as plain tables here: the schema needs their columns, not their records.
const asTables = (...tables: unknown[]) => tables as RecordTable[]

export const generalTables: readonly RecordTable[] = asTables(
  products,
  sales,
  saleItems,
  customers,
  suppliers,
  expenses,
  rentalBookings,
  stockMoves,
  outbox,
)

/** Every table of a shop's data: what a sign-out empties and a backup must have. */
export const shopTables: readonly string[] = [...generalTables.map((table) => table.name), 'docs']

function createTableSql(table: RecordTable): string {
  const columns = table.columns.map((name) =>
    name === 'id'
      ? `\`id\` INTEGER PRIMARY KEY${table.autoincrement ? ' AUTOINCREMENT' : ''} NOT NULL`
      : `\`${name}\` ${table.fields[name].sql}`,
  )
  return `CREATE TABLE IF NOT EXISTS \`${table.name}\` (${columns.join(', ')})`
}

const uidIndexSql = (table: string) =>
  `CREATE UNIQUE INDEX IF NOT EXISTS \`index_${table}_uid\` ON \`${table}\` (\`uid\`)`

/** Indexes that serve reads. They may be missing in an older file, so each opening makes sure of them. */
const readIndexes = [
  ...docIndexes,
  'CREATE INDEX IF NOT EXISTS `index_products_barcode` ON `products` (`barcode`)',
  'CREATE INDEX IF NOT EXISTS `index_sale_items_saleId` ON `sale_items` (`saleId`)',
  `CREATE INDEX IF NOT EXISTS \`index_customers_named\` ON \`customers\` (${nameKeySql('`name`')})`,
  'CREATE INDEX IF NOT EXISTS `index_sales_timestamp` ON `sales` (`timestamp`)',
  'CREATE INDEX IF NOT EXISTS `index_pending_sync_refUid` ON `pending_sync` (`refUid`)',
  'CREATE INDEX IF NOT EXISTS `index_sales_billSequence` ON `sales` (upper(substr(`billNumber`, 1, 4)), CAST(substr(`billNumber`, 5) AS INTEGER))',
]

function createGeneralTables(database: Sqlite): void {
  for (const table of generalTables) {
    database.exec(createTableSql(table))
    if (table.hasUid) database.exec(uidIndexSql(table.name))
  }
}

const docsColumns = {
  col: 'TEXT NOT NULL',
  uid: 'TEXT NOT NULL',
  data: 'TEXT NOT NULL',
  updatedAt: 'INTEGER NOT NULL DEFAULT 0',
}

function docsTableSql(name: string): string {
  const columns = Object.entries(docsColumns).map(([column, sql]) => `\`${column}\` ${sql}`)
  return `CREATE TABLE IF NOT EXISTS \`${name}\` (${columns.join(', ')}, PRIMARY KEY(\`col\`, \`uid\`))`
}

const createDocsTable = (database: Sqlite): void => database.exec(docsTableSql('docs'))

/** Brings a new or older file to the present version; a failure leaves its rows as they were. */
export function prepareSchema(database: Sqlite): void {
  const version = userVersion(database)
  if (version > schemaVersion) throw new Error(`The shop's data was written by a newer Tallivo (version ${version}).`)
  addMissingColumns(database)
  if (version < schemaVersion) {
    inTransaction(database, () => {
      if (version > 0 || hasTables(database)) upgradeSchema(database, version)
      else {
        createGeneralTables(database)
        createDocsTable(database)
      }
      database.exec(`PRAGMA user_version = ${schemaVersion}`)
    })
  }
  for (const index of readIndexes) database.exec(index)
  // The keys of the records and documents that a sync target has reported as removed.
  database.exec(
    'CREATE TABLE IF NOT EXISTS `removals` (`id` INTEGER PRIMARY KEY, `col` TEXT NOT NULL, `uid` TEXT NOT NULL, UNIQUE (`col`, `uid`))',
  )
  // Who is in the figures of a record, and how old its fields are: see `Marks`. `more` was added to the figures elsewhere.
  database.exec(
    'CREATE TABLE IF NOT EXISTS `marks` (`col` TEXT NOT NULL, `uid` TEXT NOT NULL, `marks` TEXT NOT NULL, `more` TEXT NOT NULL, PRIMARY KEY (`col`, `uid`)) WITHOUT ROWID',
  )
  // The tallies that were last counted at this device, each with the document that corrected it.
  database.exec(
    'CREATE TABLE IF NOT EXISTS `counted_sums` (`book` TEXT NOT NULL, `key` TEXT NOT NULL, `col` TEXT NOT NULL, `uid` TEXT NOT NULL, `at` INTEGER NOT NULL, PRIMARY KEY (`book`, `key`))',
  )
}

/** Columns that a record has got since the file was written; its old rows have their defaults. */
function addMissingColumns(database: Sqlite): void {
  for (const { name, columns, fields } of generalTables) {
    const stored = new Set(
      database.all<{ name: string }>(`PRAGMA table_info(\`${name}\`)`).map((column) => column.name),
    )
    if (stored.size === 0) continue
    for (const column of columns)
      if (!stored.has(column)) database.exec(`ALTER TABLE \`${name}\` ADD COLUMN \`${column}\` ${fields[column].sql}`)
  }
}

const hasTables = (database: Sqlite) =>
  database.all("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = 'products'").length > 0

function upgradeSchema(database: Sqlite, oldVersion: number): void {
  if (oldVersion < 3) {
    for (const table of [...shopTables, 'room_master_table']) database.exec(`DROP TABLE IF EXISTS \`${table}\``)
    createGeneralTables(database)
    createDocsTable(database)
    return
  }
  if (oldVersion < 4) fillKeys(database)
  for (const table of generalTables) fillGaps(database, table)
  if (oldVersion < 5) rebuildQuantityTables(database)
  if (oldVersion < 6) createDocsTable(database)
}

/**
 * Makes every table and index of a file from elsewhere anew, and copies the rows. A constraint, an index or a value of
 * another type that the program has not put there could refuse every later sale.
 */
export function rebuildAll(database: Sqlite): void {
  inTransaction(database, () => {
    const indexes = database.all<{ name: string }>("SELECT name FROM sqlite_master WHERE type = 'index' AND sql <> ''")
    for (const { name } of indexes) database.exec(`DROP INDEX \`${name.replaceAll('`', '``')}\``)
    for (const table of generalTables) rebuildTable(database, table)
    const values = Object.entries(docsColumns).map(([column, sql]) => cast(column, sql))
    database.exec('DROP TABLE IF EXISTS docs_new')
    database.exec(docsTableSql('docs_new'))
    database.exec(`INSERT INTO docs_new SELECT ${values.join(', ')} FROM docs ORDER BY rowid`)
    database.exec('DROP TABLE docs')
    database.exec('ALTER TABLE docs_new RENAME TO docs')
  })
  for (const index of readIndexes) database.exec(index)
}

/** A column's value in the type that the column is to have. */
const cast = (column: string, sql = 'TEXT') => `CAST(\`${column}\` AS ${sql.split(' ', 1)[0]})`

/** Version 3 to 4: every record gets a key that is the same on all devices; old ones take the text of their id. */
function fillKeys(database: Sqlite): void {
  for (const { name } of generalTables.filter((table) => table.hasUid))
    database.exec(`UPDATE \`${name}\` SET \`uid\` = CAST(\`id\` AS TEXT) WHERE \`uid\` = ''`)
  database.exec('UPDATE `sales` SET `amountPaid` = `grandTotal`')
  database.exec('UPDATE `sale_items` SET `saleUid` = CAST(`saleId` AS TEXT), `productUid` = CAST(`productId` AS TEXT)')
  createGeneralTables(database)
}

/** An older table may hold NULL where records have a value. */
function fillGaps(database: Sqlite, { name, columns, fields }: RecordTable): void {
  const values = columns.slice(1).map((column) => {
    const value = fields[column].read(undefined)
    return `\`${column}\` = COALESCE(\`${column}\`, ${typeof value === 'string' ? `'${value}'` : Number(value)})`
  })
  const gaps = columns.map((column) => `\`${column}\` IS NULL`)
  database.exec(`UPDATE \`${name}\` SET ${values.join(', ')} WHERE ${gaps.join(' OR ')}`)
}

/** Version 4 to 5: quantities become decimals. */
function rebuildQuantityTables(database: Sqlite): void {
  for (const table of asTables(products, saleItems, stockMoves)) rebuildTable(database, table)
}

function rebuildTable(database: Sqlite, table: RecordTable): void {
  const { name, columns } = table
  const counter = database.all<{ seq: number }>('SELECT seq FROM sqlite_sequence WHERE name = ?', name)[0]?.seq ?? -1
  const copy = `${name}_new`
  const names = columns.map((column) => `\`${column}\``).join(', ')
  const values = columns.map((column) => (column === 'id' ? 'id' : cast(column, table.fields[column].sql)))
  database.exec(`DROP TABLE IF EXISTS \`${copy}\``)
  database.exec(createTableSql({ ...table, name: copy }))
  database.exec(`INSERT INTO \`${copy}\` (${names}) SELECT ${values.join(', ')} FROM \`${name}\``)
  database.exec(`DROP TABLE \`${name}\``)
  database.exec(`ALTER TABLE \`${copy}\` RENAME TO \`${name}\``)
  if (table.hasUid) database.exec(uidIndexSql(name))
  if (counter < 0) return
  const highest = database.all<{ id: number }>(`SELECT COALESCE(MAX(id), 0) AS id FROM \`${name}\``)[0].id
  database.all('DELETE FROM sqlite_sequence WHERE name = ?', name)
  database.all('INSERT INTO sqlite_sequence (name, seq) VALUES (?, ?)', name, Math.max(counter, highest))
}

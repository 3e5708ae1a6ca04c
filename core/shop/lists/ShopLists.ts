import type { Expense } from '../../closing/expense.ts'
import type { DatabaseLink } from '../../database/DatabaseLink.ts'
import { rowsOf, type TablePiece } from '../../database/TablePiece.ts'
import type { Change, Changes } from '../../database/Tx.ts'
import type { Customer, Supplier } from '../../khata/party.ts'
import type { Product } from '../../products/product.ts'
import type { StockMove } from '../../products/stock/stockMove.ts'
import type { RentalBooking } from '../../rentals/rentalBooking.ts'
import type { Sale, SaleItem } from '../../sales/sale.ts'
import { DocList } from './DocList.ts'
import { RecordList } from './RecordList.ts'

const byName = (a: { name: string }, b: { name: string }) => (a.name < b.name ? -1 : a.name > b.name ? 1 : 0)
const newestFirst =
  <K extends string>(time: K) =>
  (a: Record<K, number>, b: Record<K, number>) =>
    b[time] - a[time]

/** So many rows come from the database at once: more would hold up the page. */
const rowsAPiece = 20_000

const newTables = () => ({
  products: new RecordList<Product>(byName),
  customers: new RecordList<Customer>(byName),
  docs: new DocList(),
  suppliers: new RecordList<Supplier>(byName),
  expenses: new RecordList<Expense>(newestFirst('dateTimestamp')),
  rental_bookings: new RecordList<RentalBooking>(newestFirst('startDate')),
  sales: new RecordList<Sale>(newestFirst('timestamp')),
  sale_items: new RecordList<SaleItem>(),
  stock_transactions: new RecordList<StockMove>(newestFirst('timestamp')),
})

interface Loadable {
  load(rows: unknown[]): void
  apply(changes: readonly Change[]): void
}

/** Everything of the shop that the page keeps in memory. */
export class ShopLists {
  /** by the names of the tables, in the order in which they are read: what the counter needs comes first */
  readonly tables = newTables()
  /** changes that come while a table is being read: its rows may be older than they */
  private readonly held = new Map<string, Change[]>()

  /** Reads all tables, one after another, and tells after each. Gives their names as they are done. */
  async *readAll(link: DatabaseLink, told: () => void): AsyncGenerator<string> {
    for (const name of Object.keys(this.tables)) {
      await this.read(link, name)
      told()
      yield name
    }
    void this.prepareGroups()
  }

  /** A receipt asks for the lines of its bill, the counter for the last rate of an item: neither can wait. */
  private async prepareGroups(): Promise<void> {
    await this.tables.sale_items.prepare('saleId')
    await this.tables.sale_items.prepare('productId')
  }

  /** Reads one table, at the start or when too much has changed in it to tell row by row. */
  async read(link: DatabaseLink, name: string): Promise<void> {
    const table = this.table(name)
    if (!table) return
    const held: Change[] = []
    this.held.set(name, held)
    try {
      table.load(await readRows(link, name))
    } finally {
      table.apply(held)
      if (this.held.get(name) === held) this.held.delete(name)
    }
  }

  apply(changes: Changes): void {
    for (const [name, rows] of Map.groupBy(changes.rows, (change) => change.table)) {
      const held = this.held.get(name)
      if (held) held.push(...rows)
      else this.table(name)?.apply(rows)
    }
  }

  private table(name: string): Loadable | undefined {
    return (this.tables as unknown as Record<string, Loadable>)[name]
  }
}

/** Each piece is read by the database while the page takes in the one before. */
async function readRows(link: DatabaseLink, name: string): Promise<unknown[]> {
  const rows: unknown[] = []
  let next: Promise<TablePiece> | undefined = link.readTable(name, 0, rowsAPiece)
  while (next) {
    const piece: TablePiece = await next
    next = piece.count < rowsAPiece ? undefined : link.readTable(name, piece.last, rowsAPiece)
    for (const row of rowsOf(piece)) rows.push(row)
  }
  return rows
}

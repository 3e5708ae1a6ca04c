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
import { TallyList } from './TallyList.ts'

const byName = (a: { name: string }, b: { name: string }) => (a.name < b.name ? -1 : a.name > b.name ? 1 : 0)
/** Of several at one moment, such as the stock moves of an exchange, the one stored last is the newest. */
const newestFirst =
  <K extends string>(time: K) =>
  (a: Record<K | 'id', number>, b: Record<K | 'id', number>) =>
    b[time] - a[time] || b.id - a.id

/** So many rows come from the database at once: more would hold up the page, and it would wait longer for the first. */
const rowsAPiece = 5_000

const newTables = () => ({
  products: new RecordList<Product>(byName),
  customers: new RecordList<Customer>(byName),
  suppliers: new RecordList<Supplier>(byName),
  expenses: new RecordList<Expense>(newestFirst('dateTimestamp')),
  rental_bookings: new RecordList<RentalBooking>(newestFirst('startDate')),
  sales: new RecordList<Sale>(newestFirst('timestamp')),
  sale_items: new RecordList<SaleItem>(),
  stock_transactions: new RecordList<StockMove>(newestFirst('timestamp')),
})

interface Loadable {
  load(rows: readonly unknown[]): void
  apply(changes: readonly Change[]): void
}

/** Everything of the shop that the page keeps in memory. */
export class ShopLists {
  /** by the names of the tables */
  readonly tables = newTables()
  readonly docs: DocList
  readonly tallies = new TallyList()
  private readonly link: DatabaseLink
  private readonly onChange: () => void
  /** changes that arrive while their table is being read; they are applied at once, and again after its rows */
  private readonly held = new Map<string, Change[]>()
  private historyOfDocs = Promise.resolve()

  constructor(link: DatabaseLink, onChange: () => void) {
    this.link = link
    this.onChange = onChange
    this.docs = new DocList(link, onChange)
  }

  /** Reads what is needed before the shop can be used. */
  async readFirst(): Promise<void> {
    await Promise.all([this.docs.readFirst(), this.read('tallies'), this.read('products'), this.read('customers')])
  }

  /** Reads the rest. Documents mostly cost the page's time and tables the worker's, so both are read at once. */
  async readHistory(): Promise<void> {
    const readTables = async () => {
      for (const name of historyTables) await this.read(name)
    }
    this.historyOfDocs = this.docs.readHistory()
    await Promise.all([this.historyOfDocs, readTables()])
    void this.prepareGroups()
  }

  /** Reads a table in which too much has changed to patch it row by row. */
  readAgain(name: string): Promise<void> {
    return isDocs(name) ? this.docs.readAgain(name) : this.read(name)
  }

  apply(changes: Changes): void {
    for (const [name, rows] of Map.groupBy(changes.rows, (change) => change.table)) {
      this.held.get(name)?.push(...rows)
      if (isDocs(name)) this.docs.apply(name, rows)
      else this.table(name)?.apply(rows)
    }
  }

  /** A receipt asks for the lines of its bill, the counter for the last rate of an item: neither can wait. */
  private async prepareGroups(): Promise<void> {
    await this.tables.sale_items.prepare('saleId')
    await this.tables.sale_items.prepare('productId')
  }

  private async read(name: string): Promise<void> {
    const table = this.table(name)
    if (!table) return
    const held: Change[] = []
    this.held.set(name, held)
    try {
      const rows = name === 'tallies' ? JSON.parse(await this.link.readTallies()) : await readRows(this.link, name)
      // No receipt, khata or day's figures may be made from bills whose documents are still coming.
      if (name === 'sales') await this.historyOfDocs
      table.load(rows)
    } finally {
      table.apply(held)
      if (this.held.get(name) === held) this.held.delete(name)
    }
    this.onChange()
  }

  private table(name: string): Loadable | undefined {
    return name === 'tallies' ? this.tallies : (this.tables as unknown as Record<string, Loadable>)[name]
  }
}

/** The bills come after their lines, because they have to wait for their documents anyway. */
const historyTables = ['suppliers', 'expenses', 'rental_bookings', 'sale_items', 'sales', 'stock_transactions']

const isDocs = (table: string) => table === 'docs' || table.startsWith('docs/')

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

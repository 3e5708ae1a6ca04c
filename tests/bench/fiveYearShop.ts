import { hash } from 'node:crypto'
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { inTransaction, type Sqlite } from '#core/database/files/sqlite.ts'
import type { RecordTable } from '#core/database/recordTable.ts'
import { prepareSchema } from '#core/database/schema.ts'
import { timedKey } from '#core/database/source.ts'
import { customers, suppliers } from '#core/khata/party.ts'
import type { BusinessType } from '#core/kinds.ts'
import { type Product, products } from '#core/products/product.ts'
import { saleItems, sales } from '#core/sales/sale.ts'
import { shopProfiles } from '#core/shop/shopProfile.ts'

export interface ShopSize {
  products: number
  bills: number
  customers: number
  /** what differs from a grocery in the product with this id */
  product?(id: number): Partial<Product>
}

const goods = [
  'Aata',
  'Cheeni',
  'Chawal',
  'Ghee',
  'Chai Patti',
  'Doodh',
  'Surf',
  'Sabun',
  'Biscuit',
  'Namak',
  'Daal',
  'Tel',
]
const brands = ['Rehmat', 'Noor', 'Gulshan', 'Sitara', 'Punjab', 'Mehran', 'Bolan', 'Khyber']
const people = ['Saleem', 'Nasreen', 'Imran', 'Rashid', 'Farida', 'Bilal', 'Sana', 'Waqas', 'Hina', 'Tariq']
const day = 86_400_000
const fiveYears = 1_826 * day

/** What a kind fills its shop with. The same calls give the same shop in every run. */
export interface ShopFiller {
  pick: Pick
  /** the time of one of `count` events that are spread evenly over five years; the last one is now */
  timeOf(number: number, count: number): number
  /** goods, customers and bills in the general tables; bill `n` has the uid `billUid(n)` */
  addTables(size: ShopSize): void
  /** Stores a document as if it was saved at that time, and gives its uid. */
  add<V>(family: DocFamily<V>, values: NoInfer<Partial<V>>, time?: number, uid?: string): string
}

/** Writes `shop.db` into the folder: a shop of this kind with all that `fill` puts in. */
export function writeShop(folder: string, kind: BusinessType, fill: (shop: ShopFiller) => void): void {
  const database = nodeFiles(folder).open('shop.db')
  database.exec('PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF; PRAGMA cache_size = -200000')
  prepareSchema(database)
  const now = Date.now()
  const pick = random(7)
  let documents = 0
  const shop: ShopFiller = {
    pick,
    timeOf: (number, count) => Math.round(now - ((count - number) * fiveYears) / count),
    addTables: (size) => {
      writeGoods(database, size, pick, now)
      writePeople(database, size, pick, now)
      writeBills(database, size, pick, now)
    },
    // Plain rows are enough: the program counts the tallies when it first opens the file.
    add: (family, values, updatedAt = now, wanted) => {
      const write = family.write(values, wanted)
      const uid = write.uid ?? timedKey(family.prefix, updatedAt, scattered(++documents))
      const data = JSON.stringify({ ...write.data, uid, updatedAt })
      database.all('INSERT INTO docs VALUES (?, ?, ?, ?)', family.collection, uid, data, updatedAt)
      return uid
    },
  }
  inTransaction(database, () => {
    const names = { shopName: 'Rehmat Super Store', ownerName: 'Rehmat Ali', city: 'Multan' }
    shop.add(shopProfiles, { ...names, businessType: kind, createdAt: 1 })
    fill(shop)
  })
  database.close()
}

type Pick = (below: number) => number

/** Whole numbers below the given one, the same in every run. */
function random(seed: number): Pick {
  let state = seed
  return (below) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * below)
  }
}

const uid = (kind: string, number: number) => kind.padEnd(8, '0') + number.toString(16).padStart(12, '0')

/** Real keys are random, and an index over random keys costs much more than one over rising ones. */
const scattered = (number: number) => hash('md5', String(number)).slice(0, 20)

export const billUid = scattered
export const productUid = (id: number): string => uid('a', id)

function inserter<R extends { id: number }>(database: Sqlite, table: RecordTable<R>): (values: Partial<R>) => void {
  const sql = `INSERT INTO ${table.name} (${table.columns.join()}) VALUES (${table.columns.map(() => '?').join()})`
  const empty = table.make({})
  return (values) => {
    const record = { ...empty, ...values }
    database.all(sql, ...table.columns.map((column) => table.toSql(column, record)))
  }
}

function writeGoods(database: Sqlite, size: ShopSize, pick: Pick, now: number): void {
  const add = inserter(database, products)
  for (let id = 1; id <= size.products; id++) {
    const purchasePrice = 20 + pick(2_000)
    add({
      id,
      uid: uid('a', id),
      name: `${goods[pick(goods.length)]} ${brands[pick(brands.length)]} ${id}`,
      category: goods[pick(goods.length)],
      purchasePrice,
      salePrice: Math.round(purchasePrice * 1.15),
      wholesalePrice: Math.round(purchasePrice * 1.08),
      stockQuantity: pick(200),
      barcode: String(8_964_000_000_000 + id),
      createdAt: now - 1_800 * day,
      ...size.product?.(id),
    })
  }
}

function writePeople(database: Sqlite, size: ShopSize, pick: Pick, now: number): void {
  const addCustomer = inserter(database, customers)
  for (let id = 1; id <= size.customers; id++) {
    const phone = `0300${String(id).padStart(7, '0')}`
    const name = `${people[pick(people.length)]} ${id}`
    addCustomer({
      id,
      uid: uid('c', id),
      name,
      phone,
      balanceToGet: pick(3) ? 0 : pick(9_000),
      createdAt: now - 900 * day,
    })
  }
  const addSupplier = inserter(database, suppliers)
  for (let id = 1; id <= 100; id++) addSupplier({ id, uid: uid('5', id), name: `${brands[pick(8)]} Traders ${id}` })
}

function writeBills(database: Sqlite, size: ShopSize, pick: Pick, now: number): void {
  const addSale = inserter(database, sales)
  const addLine = inserter(database, saleItems)
  const apart = fiveYears / size.bills
  for (let id = 1; id <= size.bills; id++) {
    let grandTotal = 0
    for (let line = 0; line < 3; line++) {
      const productId = 1 + pick(size.products)
      const salePrice = 50 + pick(900)
      const quantity = 1 + pick(4)
      grandTotal += salePrice * quantity
      addLine({
        id: id * 3 + line,
        uid: uid('1', id * 3 + line),
        saleId: id,
        saleUid: billUid(id),
        productId,
        productUid: uid('a', productId),
        productName: `${goods[productId % goods.length]} ${productId}`,
        quantity,
        salePrice,
        purchasePrice: Math.round(salePrice * 0.87),
        totalPrice: salePrice * quantity,
      })
    }
    const customer = pick(5) === 0 ? 1 + pick(size.customers) : 0
    const balanceDue = customer && pick(2) ? Math.round(grandTotal / 2) : 0
    addSale({
      id,
      uid: billUid(id),
      billNumber: `A1B-${String(id).padStart(5, '0')}`,
      timestamp: Math.round(now - (size.bills - id) * apart),
      totalAmount: grandTotal,
      grandTotal,
      totalCost: Math.round(grandTotal * 0.87),
      totalProfit: Math.round(grandTotal * 0.13),
      amountPaid: grandTotal - balanceDue,
      cashReceived: grandTotal - balanceDue,
      balanceDue,
      customerName: customer ? `Customer ${customer}` : 'Walk-in Customer',
      customerUid: customer ? uid('c', customer) : '',
    })
  }
}

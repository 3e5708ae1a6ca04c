import { nodeFiles } from '../../core/database/files/nodeFiles.ts'
import { inTransaction, type Sqlite } from '../../core/database/files/sqlite.ts'
import type { RecordTable } from '../../core/database/recordTable.ts'
import { prepareSchema } from '../../core/database/schema.ts'
import { customers, suppliers } from '../../core/khata/party.ts'
import { products } from '../../core/products/product.ts'
import { saleItems, sales } from '../../core/sales/sale.ts'

export interface ShopSize {
  products: number
  bills: number
  customers: number
  documents: number
}

export const fiveYears: ShopSize = { products: 20_000, bills: 200_000, customers: 3_000, documents: 5_000 }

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

/** Writes a shop's database file with so much work in it. The same size gives the same shop. */
export function writeShop(folder: string, name: string, size: ShopSize, now = Date.now()): void {
  const database = nodeFiles(folder).open(name)
  database.exec('PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF')
  prepareSchema(database)
  const pick = random(7)
  inTransaction(database, () => {
    writeGoods(database, size, pick, now)
    writePeople(database, size, pick, now)
    writeBills(database, size, pick, now)
    writeDocuments(database, size, now)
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
  const apart = (1_826 * day) / size.bills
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
        saleUid: uid('b', id),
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
      uid: uid('b', id),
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

function writeDocuments(database: Sqlite, size: ShopSize, now: number): void {
  for (let number = 1; number <= size.documents; number++) {
    const key = `sx_${uid('b', number * 3)}`
    const updatedAt = now - (size.documents - number) * 1_000
    const data = JSON.stringify({ uid: key, updatedAt, offer: 'Eid offer', offerAmt: number % 90 })
    database.all('INSERT INTO docs (col, uid, data, updatedAt) VALUES (?, ?, ?, ?)', 'offers', key, data, updatedAt)
  }
  const profile = {
    shopName: 'Rehmat Super Store',
    ownerName: 'Rehmat Ali',
    city: 'Multan',
    businessType: 'general',
    createdAt: 1,
  }
  database.all("INSERT INTO docs VALUES ('profile', 'main', ?, ?)", JSON.stringify({ ...profile, uid: 'main' }), now)
}

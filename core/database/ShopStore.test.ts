import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { coreData } from '../data.ts'
import type { Product } from '../products/product.ts'
import { nodeFiles } from './files/nodeFiles.ts'
import { ShopStore } from './ShopStore.ts'
import { rowsOf } from './TablePiece.ts'
import { testSource } from './testShop.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tallivo-'))
})
afterEach(() => rmSync(folder, { recursive: true, force: true }))

const openShop = (name = 'main') => new ShopStore(nodeFiles(join(folder, name)), [coreData], testSource())
const namesIn = (shop: ShopStore) => rowsOf<Product>(shop.readTable('products', 0, 100)).map((product) => product.name)

/** A file of an older version, written with the statements of its time. */
function oldFile(version: number, name = 'old.db'): Uint8Array {
  const files = nodeFiles(folder)
  const database = files.open(name)
  const since4 = version >= 4
  database.exec(`
    CREATE TABLE products (id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL, name TEXT, category TEXT, purchasePrice REAL,
      salePrice REAL, wholesalePrice REAL, stockQuantity INTEGER, barcode TEXT, imageUrl TEXT, isRental INTEGER, unit TEXT,
      lowStockAlert INTEGER, expiryDate TEXT, createdAt INTEGER${since4 ? ", uid TEXT NOT NULL DEFAULT '', updatedAt INTEGER NOT NULL DEFAULT 0" : ''});
    CREATE TABLE sales (id INTEGER PRIMARY KEY NOT NULL, billNumber TEXT, timestamp INTEGER, totalAmount REAL,
      discountAmount REAL, grandTotal REAL, paymentMethod TEXT, cashReceived REAL, changeGiven REAL, customerName TEXT,
      customerPhone TEXT, totalCost REAL, totalProfit REAL, isReturned INTEGER, returnedAt INTEGER${since4 ? ", uid TEXT NOT NULL DEFAULT '', amountPaid REAL NOT NULL DEFAULT 0, balanceDue REAL NOT NULL DEFAULT 0, customerUid TEXT NOT NULL DEFAULT ''" : ''});
    CREATE TABLE sale_items (id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL, saleId INTEGER, productId INTEGER,
      productName TEXT, quantity INTEGER, salePrice REAL, purchasePrice REAL, totalPrice REAL${since4 ? ", uid TEXT NOT NULL DEFAULT '', saleUid TEXT NOT NULL DEFAULT '', productUid TEXT NOT NULL DEFAULT ''" : ''});
    CREATE TABLE customers (id INTEGER PRIMARY KEY NOT NULL, name TEXT, phone TEXT, address TEXT, balanceToGet REAL, totalPurchases REAL, createdAt INTEGER${since4 ? ", uid TEXT NOT NULL DEFAULT ''" : ''});
    CREATE TABLE suppliers (id INTEGER PRIMARY KEY NOT NULL, name TEXT, phone TEXT, company TEXT, balanceToGive REAL, totalOrders REAL, createdAt INTEGER${since4 ? ", uid TEXT NOT NULL DEFAULT ''" : ''});
    CREATE TABLE expenses (id INTEGER PRIMARY KEY NOT NULL, title TEXT, amount REAL, category TEXT, dateTimestamp INTEGER, note TEXT${since4 ? ", uid TEXT NOT NULL DEFAULT ''" : ''});
    CREATE TABLE rental_bookings (id INTEGER PRIMARY KEY NOT NULL, customerName TEXT, phone TEXT, itemName TEXT, startDate INTEGER, endDate INTEGER, dailyRate REAL, securityDeposit REAL, totalAmount REAL, isReturned INTEGER, returnDate INTEGER, notes TEXT${since4 ? ", uid TEXT NOT NULL DEFAULT ''" : ''});
    CREATE TABLE stock_transactions (id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL, productId INTEGER, productName TEXT, transactionType TEXT, quantityChanged INTEGER, resultingStock INTEGER, unitPrice REAL, referenceId TEXT, note TEXT, timestamp INTEGER);
    INSERT INTO products (id, name, salePrice, stockQuantity, isRental, unit${since4 ? ', uid' : ''}) VALUES (3, 'Cheeni چینی', 145, 20, 0, 'kg'${since4 ? ", '3'" : ''}), (9, 'Gone', 1, 1, 0, 'Pcs'${since4 ? ", '9'" : ''});
    DELETE FROM products WHERE id = 9;
    INSERT INTO sales (id, billNumber, grandTotal, isReturned${since4 ? ', uid, amountPaid' : ''}) VALUES (5, 'A-1', 290, 0${since4 ? ", '5', 290" : ''});
    INSERT INTO sale_items (saleId, productId, productName, quantity${since4 ? ', uid, saleUid, productUid' : ''}) VALUES (5, 3, 'Cheeni', 2${since4 ? ", '1', '5', '3'" : ''});`)
  if (since4) {
    database.exec(`CREATE TABLE pending_sync (id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL, opType TEXT, entityType TEXT,
      refUid TEXT, payload TEXT, status TEXT, attempts INTEGER, lastError TEXT, createdAt INTEGER);
      INSERT INTO pending_sync (opType, refUid, status) VALUES ('UPSERT', '3', 'NEW')`)
  }
  database.exec(`PRAGMA user_version = ${version}`)
  database.close()
  const bytes = files.read(name)
  files.remove(name)
  return bytes
}

describe('an older file', () => {
  it.each([3, 4, 5])('of version %i opens with all its rows', (version) => {
    nodeFiles(join(folder, 'main')).write('shop.db', oldFile(version))
    const shop = openShop()
    expect(rowsOf(shop.readTable('products', 0, 10))).toMatchObject([
      { id: 3, name: 'Cheeni چینی', uid: '3', stockQuantity: 20 },
    ])
    expect(rowsOf(shop.readTable('sales', 0, 10))).toMatchObject([
      { uid: '5', amountPaid: 290, balanceDue: 0, isReturned: false, customerName: 'Walk-in Customer', returnedAt: 0 },
    ])
    // The product with id 9 was deleted, yet its id must not come back: stock moves still name it.
    expect(shop.run('saveProductEntry', [{ product: { name: 'New' } }]).result).toMatchObject({ id: 10 })
    shop.close()
    const file = nodeFiles(join(folder, 'main')).open('shop.db')
    expect(file.all('SELECT * FROM sale_items')).toMatchObject([{ saleUid: '5', productUid: '3' }])
    file.close()
  })
})

it.each([0, 4096])('damaged settings (from byte %i on) cost a shop its settings and no goods', (from) => {
  const shop = openShop()
  shop.beginEmpty()
  shop.run('saveProductEntry', [{ product: { name: 'Chai' } }])
  shop.close()
  const files = nodeFiles(join(folder, 'main'))
  files.write('preferences.db', files.read('preferences.db').fill(120, from))
  for (let start = 0; start < 2; start++) {
    const again = openShop()
    expect([namesIn(again), again.readPreferences()]).toEqual([['Chai'], '{}'])
    again.close()
  }
})

describe('a shop whose file is', () => {
  const files = () => nodeFiles(join(folder, 'main'))
  const accidents: Record<string, () => void> = {
    gone: () => files().remove('shop.db'),
    empty: () => files().write('shop.db', new Uint8Array()),
    unreadable: () => files().write('shop.db', files().read('shop.db').fill(0, 0, 4096).fill(7, 0, 100)),
  }
  const preferencesOf = (shop: ShopStore) => JSON.parse(shop.readPreferences())

  it.each(Object.keys(accidents))('%s is a damaged one, and goes on as a new device', (accident) => {
    const shop = openShop()
    shop.run('claimShop', ['owner', false])
    const [backup, known] = [shop.exportFile(), shop.run('deviceIdentity', []).result as object]
    shop.close()
    accidents[accident]()
    for (const goOn of [(shop: ShopStore) => shop.restoreFile(backup), (shop: ShopStore) => shop.beginEmpty()]) {
      const again = openShop()
      expect(() => again.readPreferences()).toThrow(/kharab|not a database/)
      expect(goOn(again)).toBeUndefined()
      expect(preferencesOf(again)).toMatchObject({ data_owner: 'owner' })
      const next = again.run('deviceIdentity', []).result as object
      for (const name of Object.values(next)) expect(Object.values(known)).not.toContain(name)
      again.close()
      files().remove(
        files()
          .names()
          .find((name) => name.startsWith('shop-'))!,
      )
    }
  })
})

describe('restoring a backup', () => {
  it('takes the place of the data, with nothing waiting, and marks it for upload', () => {
    const shop = openShop()
    shop.run('saveProductEntry', [{ product: { name: 'Before' } }])
    expect(shop.restoreFile(oldFile(4))).toBeUndefined()
    expect(namesIn(shop)).toEqual(['Cheeni چینی'])
    expect(rowsOf(shop.readTable('pending_sync', 0, 10))).toEqual([])
    expect(JSON.parse(shop.readPreferences())).toMatchObject({ needs_restore_reconcile: true })
    shop.close()
    const again = openShop()
    expect(namesIn(again)).toEqual(['Cheeni چینی'])
    again.close()
    nodeFiles(join(folder, 'main')).remove('preferences.db')
    expect(namesIn(openShop())).toEqual(['Cheeni چینی'])
  })

  it('names the other shop whose backup it is, and leaves the account as it is', () => {
    const [mine, theirs] = [openShop(), openShop('other')]
    const profile = { ownerName: '', mobile: '', city: '', createdAt: 1 }
    mine.run('saveProfile', [{ ...profile, shopName: 'Mine', email: 'a@shop.pk', businessType: 'general' }])
    theirs.run('saveProfile', [{ ...profile, shopName: 'Theirs', email: 'b@shop.pk', businessType: 'medical' }])
    const backup = theirs.exportFile()
    expect(mine.otherShopIn(backup)).toBe('Theirs')
    expect(mine.otherShopIn(mine.exportFile())).toBeUndefined()
    expect(mine.restoreFile(backup)).toBeUndefined()
    expect(mine.otherShopIn(backup)).toBe('Theirs')
  })

  const withTrigger = () => {
    const other = openShop('other')
    const files = nodeFiles(folder)
    files.write('evil.db', other.exportFile())
    other.close()
    const database = files.open('evil.db')
    database.exec('CREATE TRIGGER t AFTER INSERT ON sales BEGIN DELETE FROM products; END')
    database.close()
    return files.read('evil.db')
  }
  const damaged = () => {
    const bytes = oldFile(5)
    return bytes.fill(0x41, 4096, 12_000)
  }

  it('takes the place of a shop that can no longer be read', () => {
    nodeFiles(join(folder, 'main')).write('shop.db', new Uint8Array(8192).fill(7))
    const shop = openShop()
    expect(() => shop.readPreferences()).toThrow('not a database')
    expect(shop.restoreFile(oldFile(5))).toBeUndefined()
    expect(namesIn(shop)).toEqual(['Cheeni چینی'])
  })

  it.each([
    'CREATE UNIQUE INDEX one_category ON products (category)',
    "CREATE INDEX odd ON products (json_extract(CASE WHEN id > 1 THEN '{' ELSE '{}' END, '$'))",
    'ALTER TABLE products ADD COLUMN twice REAL GENERATED ALWAYS AS (salePrice * 2)',
    'ALTER TABLE sales ADD COLUMN extra TEXT NOT NULL DEFAULT "" CHECK (id < 1)',
    "UPDATE products SET name = x'4368616920'",
  ])('is good for selling, also after "%s"', (oddity) => {
    const theirs = openShop('theirs')
    theirs.run('saveProductEntry', [{ product: { name: 'Chai ', category: 'Grocery' } }])
    const files = nodeFiles(folder)
    files.write('odd.db', theirs.exportFile())
    theirs.close()
    const database = files.open('odd.db')
    database.exec(oddity)
    database.close()
    const shop = openShop()
    expect(shop.restoreFile(files.read('odd.db'))).toBeUndefined()
    shop.run('saveProductEntry', [{ product: { name: 'Next', category: 'Grocery' } }])
    expect(namesIn(shop)).toEqual(['Chai ', 'Next'])
  })

  it.each([
    ['a picture', () => new Uint8Array(5000).fill(9), /not a valid POS database backup/],
    ['a newer version', () => oldFile(7), /newer app version/],
    ['a version whose upgrade would empty it', () => oldFile(2), /very old app version/],
    ['a file with a trigger', withTrigger, /triggers or views/],
    ['a damaged file', damaged, /damaged/],
    ['a file that was cut short', () => oldFile(5).subarray(0, 9000), /adhoori/],
  ])('refuses %s and leaves the shop as it was', (_what, backup, reason) => {
    const shop = openShop()
    shop.run('saveProductEntry', [{ product: { name: 'Kept' } }])
    expect(shop.restoreFile(backup())).toMatch(reason)
    expect(shop.run('saveProductEntry', [{ product: { name: 'Next' } }]).result).toMatchObject({ id: 2 })
    shop.close()
    const again = openShop()
    expect(namesIn(again)).toEqual(['Kept', 'Next'])
    expect(JSON.parse(again.readPreferences())).toEqual({})
  })
})

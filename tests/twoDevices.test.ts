/*
 * Runs shops against a real server on this machine and checks that what one device did survives
 * the syncs of the others. beforeEach gives a test a fresh folder, a server and two signed-in
 * devices, a and b, whose changes meet when sync is called. Their requests go through send, which
 * records the writes and can lose an answer after the server has acted. The order of the arguments
 * of sync is part of a test, because a device hears what was sent before its turn. The groups
 * cover merged documents, restored backups and a server put back to an older copy; single tests
 * cover uploads, refusals, garments and print jobs.
 */
import { randomUUID } from 'node:crypto'
import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { login, register } from '#core/account/signIn.ts'
import type { Fields } from '#core/database/documents/collections.ts'
import { docFamily } from '#core/database/documents/docFamily.ts'
import { decimal } from '#core/database/field.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { enqueue } from '#core/database/outbox.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import type { Tx } from '#core/database/Tx.ts'
import { testData } from '#core/database/testShop.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import { addProduct } from '#core/products/productWrites.ts'
import { articleProducts } from '#core/products/variants.ts'
import { purchaseLineOf } from '#core/purchases/purchaseBill.ts'
import { addToCart } from '#core/sales/cart/cart.ts'
import { completeSale } from '#core/sales/checkout/completeSale.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import { exportBackup, restoreDatabase } from '#core/shop/backup/backup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { syncNow, uploadAllData } from '#core/sync/runs/sync.ts'
import { ownServerStaleKey } from '#core/sync/syncKeys.ts'
import type { garmentsData } from '#editions/generalStore/garments/data.ts'
import { articleEntry, storedArticleValues } from '#editions/generalStore/garments/editor/articleValues.ts'
import { customers } from '#editions/printShop/khata/customer.ts'
import { PrintKhata } from '#editions/printShop/khata/PrintKhata.ts'
import { orders } from '#editions/printShop/orders/order.ts'
import { orderTaker } from '#editions/printShop/testPrintShop.ts'
import { openServer } from '#server/api.ts'
import { allData } from '#web/data.ts'
import { closeDevices, listen, openDevice } from './openDevice.ts'

/* Real controllers and the real server: whatever one device did is still there after the others have had their turn. */

const root = mkdtempSync(join(tmpdir(), 'two-devices-'))
/**
 * Holds the server's files and those of the devices for one test, so no test sees the data of
 * another.
 */
let folder: string
let server: ReturnType<typeof openServer>
let http: Awaited<ReturnType<typeof listen>>
let deviceCount: number
/** the writes of every commit, in the order in which they were sent */
let sent: SyncWrite[]
/**
 * Decides from the writes of a request whether its answer gets lost. beforeEach sets it back to a
 * function that loses nothing.
 */
let isAnswerLost: (writes: SyncWrite[]) => boolean
let a: ShopController
let b: ShopController

/**
 * The request reaches the server before the error is thrown, so the server has stored the writes
 * while the device believes that it failed. The device will send them again, and they must not
 * count twice. A request without a body is read as an empty object and adds no writes.
 */
const send: typeof fetch = async (input, init) => {
  const { writes = [] } = JSON.parse(String(init?.body ?? '{}'))
  sent.push(...writes)
  const answer = await fetch(input, init)
  if (isAnswerLost(writes)) throw new TypeError('The line broke.')
  return answer
}

/**
 * A family whose count is kept on a restore while its other fields, such as a name, come from the
 * backup.
 */
const shelves = docFamily('qd_cfg', 'shelf_', { counted: decimal() }, { keptOnRestore: ['counted'] })

/**
 * The counter goes up with every call, so each device has files of its own, even two that are
 * signed in to the same account.
 */
const openShop = () =>
  openDevice(
    new ShopStore(nodeFiles(join(folder, `device${++deviceCount}`)), [
      ...allData,
      { ...testData, families: [...(testData.families ?? []), shelves] },
    ]),
    http.address,
    send,
  )

async function newDevice(): Promise<ShopController> {
  const shop = await openShop()
  await login(shop, 'ali@shop.pk', 'secret1')
  await sync(shop)
  return shop
}

/**
 * Syncs one shop after the other and fails unless the shop reports that everything is synced.
 * Where a lost answer or a refused write is expected, the tests call syncNow instead. After
 * sync(b, a), a knows what b did, but b has not heard of anything that a sent in that round.
 */
async function sync(...shops: ShopController[]): Promise<void> {
  for (const shop of shops) {
    await syncNow(shop)
    expect(shop.sync.text).toMatch(/^All data synced/)
  }
}

const inTx = async <T>(shop: ShopController, body: (tx: Tx) => T) =>
  (await shop.link.run('inTransaction', [body])).result as T

/**
 * Names just the keys to change; the others keep their values, which the tests of merging rely on.
 */
const write = async (shop: ShopController, uid: string, data: Fields, collection = 'qd_ord') =>
  accepted(await shop.db.upsertDoc({ collection, uid, data }))

/** What a document says on a device; undefined when it is not there. */
async function read(shop: ShopController, uid: string, collection = 'qd_ord'): Promise<Fields | undefined> {
  const doc = await inTx(shop, (tx) => tx.getDoc(collection, uid))
  if (!doc) return undefined
  // Takes off the keys that differ from run to run and a deleted that is false, so a document that
  // was restored compares like one that was never deleted.
  const { uid: _uid, updatedAt: _updatedAt, deleted, ...data } = doc.data
  return deleted ? { ...data, deleted } : data
}

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  folder = mkdtempSync(join(root, 'shop-'))
  server = openServer({ folder: join(folder, 'server') })
  // The handler looks up the variable server at every request. A test can therefore close the
  // server and open another while the devices keep the same address.
  http = await listen((request, response) => server.handle(request, response))
  deviceCount = 0
  sent = []
  isAnswerLost = () => false
  a = await openShop()
  const profile = { shopName: 'Bismillah', ownerName: 'Ali', mobile: '', city: '', email: 'ali@shop.pk', createdAt: 1 }
  await register(a, 'ali@shop.pk', 'secret1', { ...profile, businessType: 'general' })
  // The account has to exist on the server before the second device can log in with it.
  await sync(a)
  b = await newDevice()
})

// Closes the server but leaves the devices open and the folders in place; both are cleared after
// the last test.
afterEach(() => {
  http.close()
  server.close()
})

// Not after each test: a device may still be storing the feature switches that it fetched at its sign-in.
afterAll(() => {
  closeDevices()
  rmSync(root, { recursive: true })
})

describe('a document that two devices know', () => {
  beforeEach(async () => {
    await write(a, 'o1', { status: 'new', paid: 0, note: 'no onions' })
    await sync(a, b)
  })

  test('keeps what each of them wrote to different keys', async () => {
    await write(a, 'o1', { paid: 5000 })
    await sync(a)
    // Forgets what the setup and the first device sent, so that the last check sees just the
    // writes of the round that follows.
    sent = []
    await write(b, 'o1', { status: 'ready' })
    await write(b, 'o1', { table: 4 })
    await sync(b, a)
    for (const shop of [a, b])
      expect(await read(shop, 'o1')).toEqual({ status: 'ready', paid: 5000, note: 'no onions', table: 4 })
    // Two edits before a sync travel as one write that holds the changed keys alone. Sending paid
    // or note as well could put back an old value, such as the 0 that b still has for paid.
    expect(sent.map(({ set }) => Object.keys(set!).sort())).toEqual([['status', 'table', 'uid', 'updatedAt']])
  })

  test.each<[string, (shop: ShopController) => Promise<unknown>, Fields | undefined]>([
    ['removed', async (shop) => accepted(await shop.db.deleteDoc('qd_ord', 'o1')), undefined],
    ['marked deleted', (shop) => write(shop, 'o1', { deleted: true }), undefined],
    [
      'put in the bin',
      (shop) => write(shop, 'o1', { deleted: true, deletedAt: 7 }),
      { status: 'ready', paid: 0, note: 'no onions', deleted: true, deletedAt: 7 },
    ],
  ])('is not brought back by an edit after it was %s', async (_, remove, left) => {
    await remove(a)
    await sync(a)
    // b has not heard of the removal, so its deleted: false is no wish to restore anything. In the
    // bin the document still takes over the new status; without a deletedAt it is gone altogether.
    await write(b, 'o1', { status: 'ready', deleted: false })
    await sync(b, a)
    for (const shop of [a, b]) expect(await read(shop, 'o1')).toEqual(left)
  })

  test.each([{ deleted: true }, { deleted: true, deletedAt: 7 }])(
    'comes back whole after %o is undone',
    async (mark) => {
      await write(a, 'o1', mark)
      // Asks for a sync run between the mark and its undoing, so the two are not simply folded
      // into one local change.
      await a.runs.request()
      await write(a, 'o1', { deleted: false })
      await sync(a, b)
      // The time of the deletion stays as a plain field, while deleted is dropped by read because
      // it is false.
      expect(await read(b, 'o1')).toEqual({ ...mark, deleted: undefined, status: 'new', paid: 0, note: 'no onions' })
    },
  )

  test('is sent whole with its first edit when the server lacks it', async () => {
    // putDoc stores the document without queueing it, so the server has not heard of paid: 70. An
    // edit that sent just its own key would leave b with the status alone.
    await inTx(a, (tx) => tx.putDoc({ collection: 'qd_ord', uid: 'o2', updatedAt: 1, data: { paid: 70 } }))
    await write(a, 'o2', { status: 'ready' })
    await sync(a, b)
    expect(await read(b, 'o2')).toEqual({ paid: 70, status: 'ready' })
  })

  test('loses a key that was set to undefined on both', async () => {
    await write(a, 'o1', { note: undefined })
    await sync(a, b)
    // toStrictEqual also fails on a key that is present with the value undefined, which toEqual
    // would let pass.
    for (const shop of [a, b]) expect(await read(shop, 'o1')).toStrictEqual({ status: 'new', paid: 0 })
  })
})

test('a form left open on a record that another device has deleted changes no newer record', async () => {
  const customer = accepted(await a.db.addCustomer({ name: 'Umar' }))
  const supplier = accepted(await a.db.addSupplier({ name: 'Malik' }))
  const expense = accepted(await a.db.saveExpense({ title: 'Bijli' }))
  const rental = accepted(await a.db.saveRental({ customerName: 'Umar' }))
  await sync(a, b)
  accepted(await b.db.deleteCustomer(b.customers.rows[0].id))
  accepted(await b.db.deleteSupplier(b.suppliers.rows[0].id))
  accepted(await b.db.deleteExpense(b.expenses.rows[0].id))
  accepted(await b.db.deleteRental(b.rentals.rows[0].id))
  accepted(await b.db.addCustomer({ name: 'Zahid' }))
  accepted(await b.db.addSupplier({ name: 'Sheikh' }))
  accepted(await b.db.saveExpense({ title: 'Kiraya' }))
  accepted(await b.db.saveRental({ customerName: 'Zahid' }))
  await sync(b, a)
  // These ids were taken before the deletion, as a form that is still open would hold them. By now
  // the number may belong to Zahid or to the new supplier or rental, who must stay as they are.
  // The calls are still accepted.
  accepted(await a.db.updateCustomer(customer.id, { name: 'Umar Din' }, 500))
  accepted(await a.db.updateSupplier(supplier.id, { name: 'Malik Sons' }))
  accepted(await a.db.saveExpense({ ...expense, amount: 900 }))
  accepted(await a.db.updateRental(rental.id, { isReturned: true }))
  expect(a.customers.rows).toMatchObject([{ name: 'Zahid', balanceToGet: 0 }])
  expect(a.suppliers.rows).toMatchObject([{ name: 'Sheikh' }])
  // Asks just that the new expense is there, not that it stands alone, so the test does not settle
  // what becomes of the old one.
  expect(a.expenses.rows.map(({ title }) => title)).toContain('Kiraya')
  expect(a.rentals.rows).toMatchObject([{ customerName: 'Zahid', isReturned: false }])
})

test('what two devices change of one record is kept, whichever is heard of first', async () => {
  const rice = accepted(
    await a.db.saveProductEntry({ product: { name: 'Chawal', purchasePrice: 600, salePrice: 1000 } }),
  )
  const umar = accepted(await a.db.addCustomer({ name: 'Umar' }))
  const expense = accepted(await a.db.saveExpense({ title: 'Bijli', amount: 500 }))
  await sync(a, b)
  // The second round swaps the roles, so both devices get to be the one that is heard of first.
  for (const [first, second] of [
    [a, b],
    [b, a],
  ]) {
    // The values differ between the rounds, otherwise the second could pass on what the first had
    // left behind.
    const [salePrice, rate, phone] = first === a ? [1300, 700, '0300'] : [1400, 800, '0301']
    // Looks the record up by its uid, because the numeric id of the same record can differ from
    // device to device.
    const id = (list: { byUid(uid: string): { id: number } | undefined }, { uid }: { uid: string }) =>
      list.byUid(uid)!.id
    accepted(
      await first.db.saveProductEntry({ product: { id: id(first.products, rice), salePrice }, extras: { gst: rate } }),
    )
    accepted(await second.db.saveProductEntry({ product: { id: id(second.products, rice) }, extras: { rack: phone } }))
    const lines = [purchaseLineOf(rice, 10, rate)]
    // The bill buys 10 at the new rate and updates the rates, so the purchase price goes to 700 in
    // the first round, while the other device sets the sale price to 1,300. Both must end up on
    // the same product.
    accepted(await second.db.savePurchaseBill({ uid: `bought${rate}`, lines, paid: 0, updateRates: true }))
    accepted((await first.db.updateCustomer(id(first.customers, umar), { phone }))!)
    accepted((await second.db.updateCustomer(id(second.customers, umar), { address: phone }))!)
    accepted(await first.db.saveExpense({ ...first.expenses.byUid(expense.uid)!, amount: rate }))
    accepted(await second.db.saveExpense({ ...second.expenses.byUid(expense.uid)!, note: phone }))
    // The first device syncs again at the end, since the second had sent nothing yet at its first
    // turn.
    await sync(first, second, first)
    for (const shop of [a, b]) {
      expect(shop.products.byUid(rice.uid)).toMatchObject({ salePrice, purchasePrice: rate })
      expect(extrasOf(shop, rice)).toMatchObject({ gst: rate, rack: phone })
      expect(shop.customers.byUid(umar.uid)).toMatchObject({ phone, address: phone })
      expect(shop.expenses.byUid(expense.uid)).toMatchObject({ amount: rate, note: phone })
    }
  }
})

test('deleted photos are gone from the server', async () => {
  const photo = `data:image/jpeg;base64,${'A'.repeat(1000)}`
  await write(a, 'mph_1', { data: photo }, 'imei')
  await write(a, 'mph_2', { data: photo }, 'imei')
  const product = accepted(await a.db.saveProductEntry({ product: { name: 'Chai', imageUrl: photo } }))
  await sync(a)
  accepted(await a.db.deleteDoc('imei', 'mph_1'))
  await write(a, 'mph_2', { deleted: true }, 'imei')
  accepted(await a.db.deleteProduct(product.id))
  await sync(a)
  // Cursors at 0 ask for these collections from the beginning, and the raw answer shows what the
  // server still stores.
  const download = await b.server('sync', { body: { rev: 0, cursors: { imei: 0, products: 0 } } })
  // Three deletions, done in three different ways, must leave three marks and no photo. A
  // remaining photo would add the word base64 to the matches.
  expect(JSON.stringify(download).match(/"deleted":true|base64/g)).toEqual(Array(3).fill('"deleted":true'))
})

test.each([
  ['offers', 'a/b'],
  ['offers', 'a\\b'],
  ['offers', 'x'.repeat(201)],
  ['notes', 'n1'],
])('a document that could never be sent is refused at the write (%#)', async (collection, uid) => {
  expect(refusalOf(await a.db.upsertDoc({ collection, uid, data: {} }))).toBeDefined()
  // Deleting a document that was refused is accepted and queues nothing, so the outbox cannot hold
  // a change that the server would turn down.
  accepted(await a.db.deleteDoc(collection, uid))
  expect([await read(a, uid, collection), (await a.db.outboxFigures()).pending]).toEqual([undefined, 0])
})

test('a document that the server refuses holds up no other, and deleting it ends the error', async () => {
  // Writes and queues the document directly, since upsertDoc would refuse a uid with a slash. That
  // gives the queue an entry which the server will not take.
  await inTx(a, (tx) => {
    tx.putDoc({ collection: 'qd_ord', uid: 'a/b', updatedAt: 1, data: {} })
    enqueue(tx, 'DOC', 'qd_ord', 'a/b')
  })
  await write(a, 'o1', { paid: 70 })
  await syncNow(a)
  await sync(b)
  expect([await read(b, 'o1'), a.sync.text]).toEqual([{ paid: 70 }, expect.stringMatching(/^Sync error: 1 change/)])
  accepted(await a.db.deleteDoc('qd_ord', 'a/b'))
  await sync(a)
})

/** 18 bags in stock, and a customer who owes 3,500. */
async function openBooks(): Promise<void> {
  accepted(
    await a.db.saveProductEntry({ product: { uid: 'rice', name: 'Chawal', salePrice: 1150, stockQuantity: 18 } }),
  )
  accepted(await a.db.addCustomer({ uid: 'umar', name: 'Umar', balanceToGet: 3500 }))
  await sync(a, b)
}

const rice = (shop: ShopController) => shop.products.rows.find(({ uid }) => uid === 'rice')!
const umar = (shop: ShopController) => shop.customers.rows.find(({ uid }) => uid === 'umar')!
/**
 * A returned bill stays in the list but is not counted, so a return shows as one bill fewer along
 * with the stock and the debt.
 */
const books = (shop: ShopController) => ({
  stock: rice(shop).stockQuantity,
  owes: umar(shop).balanceToGet,
  bills: shop.sales.rows.filter((sale) => !sale.isReturned).length,
})

/**
 * A bag costs 1,150 and goes on credit: two bags take the stock from 18 to 16 and the debt from
 * 3,500 to 5,800. The random uid makes every call a new bill.
 */
async function sellOnUdhaar(shop: ShopController, quantity: number) {
  const terms = { customer: 'Umar', paymentMethod: 'Udhaar' }
  return accepted(await shop.db.checkout(testBill(randomUUID(), [[rice(shop), quantity]], terms)))
}

const takeWasooli = async (shop: ShopController, uid: string, amount: number) =>
  accepted(await shop.db.receiveCustomerPayment({ uid, customerId: umar(shop).id, amount, note: '' }))

test('a bill of 600 different products arrives once, also when the line breaks in the middle', async () => {
  await inTx(a, (tx) => {
    for (let count = 0; count < 600; count++) addProduct(tx, { name: `Maal ${count}`, salePrice: 1, stockQuantity: 5 })
    // With the queue empty, the products can reach the server just through uploadAllData, and the
    // sync after the bill has the bill alone to send.
    tx.query('DELETE FROM pending_sync')
  })
  await uploadAllData(a)
  const goods = a.products.rows.map((product) => [product, 2] as const)
  accepted(await a.db.checkout(testBill('long', goods)))
  // Breaks the line on a request that carries increments, after the server has applied them. Stock
  // goes from 5 to 3; if the repeat were counted too, it would be 1.
  isAnswerLost = (writes) => writes.some((write) => write.inc)
  await syncNow(a)
  isAnswerLost = () => false
  await sync(a, b)
  expect(b.saleItems.rows).toHaveLength(600)
  expect(new Set(b.products.rows.map((product) => product.stockQuantity))).toEqual(new Set([3]))
})

test('an upload of everything leaves alone what another device has done meanwhile', async () => {
  await openBooks()
  const sale = await sellOnUdhaar(a, 2)
  await sync(a, b)
  accepted(await b.db.returnBill(b.sales.rows.find(({ uid }) => uid === sale.uid)!.id))
  await sellOnUdhaar(b, 5)
  await sync(b)
  // a has not heard of the return and of the sale of 5, and still has 16 bags and a debt of 5,800.
  // The upload must not put these over the server's figures: 18 - 5 = 13 and 3,500 + 5,750 =
  // 9,250.
  await uploadAllData(a)
  await sync(a, b)
  for (const shop of [a, b]) expect(books(shop)).toEqual({ stock: 13, owes: 9250, bills: 1 })
})

describe('a restored backup', () => {
  beforeEach(openBooks)

  async function restore(shop: ShopController, { bytes }: { bytes: Uint8Array }): Promise<void> {
    // undefined means that the restore went through. The restored shop syncs first, so that the
    // others hear what it brought back.
    expect(await restoreDatabase(shop, bytes)).toBeUndefined()
    await sync(shop, a, b)
  }

  test.each(['after a sync', 'before a sync'])('leaves a later bill its stock and khata, %s', async (when) => {
    const backup = await exportBackup(a)
    await sellOnUdhaar(a, 2)
    // Without this sync the bill is known to this device alone, and the restore has to keep it all
    // the same.
    if (when === 'after a sync') await sync(a)
    await restore(a, backup)
    for (const shop of [a, b]) expect(books(shop)).toEqual({ stock: 16, owes: 5800, bills: 1 })
  })

  test('undoes no later return, no deleted payment and no later step of an order', async () => {
    const sale = await sellOnUdhaar(a, 2)
    const payment = await takeWasooli(a, 'p1', 500)
    await write(a, 'o1', { paid: 0 })
    await sync(a)
    const backup = await exportBackup(a)
    accepted(await a.db.returnBill(sale.id))
    accepted(await a.db.deleteCustomerPayment(payment.uid))
    await write(a, 'o1', { paid: 900 })
    await sync(a)
    await restore(a, backup)
    for (const shop of [a, b]) {
      // The backup holds 16 bags, a debt of 5,300 and one bill. The later return and the deleted
      // payment bring this to 18, 3,500 and none, and a restore must not go back behind them.
      expect(books(shop)).toEqual({ stock: 18, owes: 3500, bills: 0 })
      expect([await read(shop, payment.uid, 'offers'), await read(shop, 'o1')]).toEqual([undefined, { paid: 900 }])
    }
  })

  test('brings back names, rates, settings and what was deleted', async () => {
    await write(a, 'st_cfg', { gst: 17 }, 'offers')
    await write(a, 'o1', { paid: 70 })
    const zahid = accepted(await a.db.addCustomer({ name: 'Zahid' }))
    await sync(a)
    const backup = await exportBackup(a)
    await sellOnUdhaar(a, 2)
    accepted(await a.db.updateProduct(rice(a).id, { name: 'Ghalat', salePrice: 1 }))
    accepted(await a.db.deleteCustomer(zahid.id))
    accepted(await a.db.deleteDoc('qd_ord', 'o1'))
    await write(a, 'st_cfg', { gst: 0, wrong: true }, 'offers')
    await sync(a, b)
    await restore(a, backup)
    for (const shop of [a, b]) {
      expect(rice(shop)).toMatchObject({ name: 'Chawal', salePrice: 1150 })
      expect(shop.customers.rows.map(({ name }) => name).sort()).toEqual(['Umar', 'Zahid'])
      expect(books(shop)).toEqual({ stock: 16, owes: 5800, bills: 1 })
      // The setting returns exactly as it was, so the key that was added after the backup has to
      // go as well.
      expect([await read(shop, 'st_cfg', 'offers'), await read(shop, 'o1')]).toEqual([{ gst: 17 }, { paid: 70 }])
    }
  })

  // The last two columns are what b reads after a restore over an edit and over a deletion. Some
  // documents follow the backup both times, the closing keeps its later edit but returns after a
  // deletion, and the log-like ones keep the edit and stay deleted.
  test.each([
    ['imei', 'mob_set', { value: 1 }, { value: 1 }],
    ['ep_accounts', 'account1', { value: 1 }, { value: 1 }],
    ['hw_cfg', 'item_1', { value: 1 }, { value: 1 }],
    ['ep_accounts', 'ep_close_20260214', { value: 2 }, { value: 1 }],
    ['repairs', 'job1', { value: 2 }, undefined],
    ['ep_tx', 'entry1', { value: 2 }, undefined],
    ['zv_log', 'pay_1', { value: 2 }, undefined],
    ['hw_log', 'pay_1', { value: 2 }, undefined],
  ])('treats %s/%s as its family says', async (collection, uid, afterEdit, afterDeletion) => {
    await write(a, uid, { value: 1 }, collection)
    await sync(a)
    const backup = await exportBackup(a)
    await write(a, uid, { value: 2 }, collection)
    await restore(a, backup)
    expect(await read(b, uid, collection)).toEqual(afterEdit)
    accepted(await a.db.deleteDoc(collection, uid))
    await restore(a, backup)
    expect(await read(b, uid, collection)).toEqual(afterDeletion)
  })

  test('of another device leaves the cart its own goods, which have other ids there', async () => {
    const tea = accepted(await a.db.saveProductEntry({ product: { name: 'Chai', stockQuantity: 9, salePrice: 50 } }))
    accepted(await b.db.saveProductEntry({ product: { name: 'Cheeni', stockQuantity: 9 } }))
    await sync(a, b, a)
    const backup = await exportBackup(b)
    addToCart(a, tea, 2)
    // Daal is made after the backup of the other device and lies in the cart too. The bill comes
    // to 100, two Chai at 50, and Daal still has its 9 in stock afterwards, so just the tea was
    // sold.
    addToCart(a, accepted(await a.db.saveProductEntry({ product: { name: 'Daal', stockQuantity: 9 } })), 1)
    await restore(a, backup)
    expect(await completeSale(a)).toMatchObject({ grandTotal: 100 })
    const stock = Object.fromEntries(a.products.rows.map(({ name, stockQuantity }) => [name, stockQuantity]))
    expect(stock).toMatchObject({ Chai: 7, Cheeni: 9, Daal: 9 })
  })

  test('brings back the name of a stock item, but not an older count', async () => {
    await write(a, 'shelf_1', { name: 'Aata', counted: 10 }, 'qd_cfg')
    await sync(a)
    const backup = await exportBackup(a)
    await write(a, 'shelf_1', { name: 'Ghalat', counted: 4 }, 'qd_cfg')
    await restore(a, backup)
    expect(await read(b, 'shelf_1', 'qd_cfg')).toEqual({ name: 'Aata', counted: 4 })
    accepted(await a.db.deleteDoc('qd_cfg', 'shelf_1'))
    await restore(a, backup)
    // After the deletion there is no later count left to keep, so the 10 of the backup is used.
    expect(await read(b, 'shelf_1', 'qd_cfg')).toEqual({ name: 'Aata', counted: 10 })
  })

  test('keeps bills that the server of this computer has not heard of yet', async () => {
    server.close()
    // Opens the same folder again, so the account and the data stay while the server now runs as
    // the one of this computer.
    server = openServer({ folder: join(folder, 'server'), onThisComputer: true })
    await login(a, 'ali@shop.pk', 'secret1')
    const backup = await exportBackup(a)
    await sellOnUdhaar(a, 2)
    // as if the bill had gone to a Main device that this one has left since
    await inTx(a, (tx) => tx.query('DELETE FROM pending_sync'))
    await a.prefs.set({ [ownServerStaleKey]: true })
    expect(await restoreDatabase(a, backup.bytes)).toBeUndefined()
    await sync(a)
    expect(books(a)).toEqual({ stock: 16, owes: 5800, bills: 1 })
  })

  test.each(['never arrived', 'arrived later'])('counts its own unsent bills once when they %s', async (fate) => {
    const lost = await newDevice()
    await sellOnUdhaar(lost, 2)
    await takeWasooli(lost, 'p1', 500)
    const backup = await exportBackup(lost)
    if (fate === 'arrived later') await sync(lost)
    await sellOnUdhaar(b, 1)
    await sync(b)
    await restore(await newDevice(), backup)
    // From 18 bags and 3,500: three bags sold make 15 and add 3,450, and the payment takes off
    // 500, which leaves 6,450. The lost device's bill must count once, whether the server learns
    // of it from the backup alone or had it already.
    for (const shop of [a, b]) expect(books(shop)).toEqual({ stock: 15, owes: 6450, bills: 2 })
  })
})

describe('a server put back to an older copy', () => {
  // The server is closed first, so that its files are not copied while in use, and the target is
  // cleared, since the copy would leave files there that the source lacks. Whichever way the copy
  // goes, the server opens on its usual folder again.
  function copyServer(from: string, to: string): void {
    server.close()
    rmSync(join(folder, to), { recursive: true, force: true })
    cpSync(join(folder, from), join(folder, to), { recursive: true })
    server = openServer({ folder: join(folder, 'server') })
  }
  const putBack = () => copyServer('last night', 'server')

  beforeEach(async () => {
    await openBooks()
    await write(a, 'old', { status: 'new', paid: 0 })
    await takeWasooli(a, 'p0', 100)
    await sync(a, b)
    // The copy holds 18 bags and a debt of 3,400, after a payment of 100. What follows reaches the
    // server through a alone, so b knows the state of the copy and nothing of the day.
    copyServer('server', 'last night')
    await sellOnUdhaar(a, 2)
    await write(a, 'today', { paid: 70 })
    await write(a, 'old', { paid: 900 })
    await sync(a)
  })

  test.each([0, 10, 40])('gets the day back from a device with %i changes waiting', async (waiting) => {
    putBack()
    for (let count = 1; count <= waiting; count++) await takeWasooli(a, `p${count}`, 10)
    await sync(a)
    for (const shop of [a, await newDevice()]) {
      // The day ends at 3,400 + 2,300 = 5,700, and each waiting payment takes off 10: with 40 of
      // them 5,300 is left. The new device shows that the server itself has the day again.
      expect(books(shop)).toEqual({ stock: 16, owes: 5700 - 10 * waiting, bills: 1 })
      expect([await read(shop, 'today'), await read(shop, 'old')]).toEqual([{ paid: 70 }, { status: 'new', paid: 900 }])
    }
  })

  test('keeps what a device that missed the day has done since', async () => {
    await write(a, 'old', { lines: [{ id: 'of the day' }] })
    await sync(a)
    putBack()
    await sellOnUdhaar(b, 1)
    await write(b, 'old', { status: 'ready', lines: [{ id: 'since' }] })
    for (let count = 1; count <= 20; count++) await write(b, `new${count}`, {})
    // b, which missed the day, reaches the older server first; a then brings the day back, and b
    // needs another turn to hear of it.
    await sync(b, a, b)
    for (const shop of [a, b]) {
      expect(books(shop)).toEqual({ stock: 15, owes: 6850, bills: 2 })
      // Both devices wrote a list under the same key. Its entries have ids of their own, so both
      // are kept instead of one list replacing the other.
      const lines = [{ id: 'since' }, { id: 'of the day' }]
      expect(await read(shop, 'old')).toEqual({ status: 'ready', paid: 900, lines })
    }
  })

  test.each(['first', 'last'])(
    'takes the figures of the device that had seen most, when that comes %s',
    async (turn) => {
      await sync(b)
      await sellOnUdhaar(b, 3)
      await sync(b)
      putBack()
      await takeWasooli(a, 'p1', 1000)
      await takeWasooli(b, 'p2', 50)
      await (turn === 'first' ? sync(b, a, b) : sync(a, b, a))
      // b had seen the most: 13 bags and a debt of 9,150. The two payments, 1,000 and 50, were
      // made after the server went back and come off that, which leaves 8,100, whoever syncs
      // first.
      for (const shop of [a, b]) expect(books(shop)).toEqual({ stock: 13, owes: 8100, bills: 2 })
    },
  )

  test('does not bring back a payment that was deleted that day', async () => {
    accepted(await a.db.deleteCustomerPayment('rp_p0'))
    await sync(a)
    putBack()
    await sync(a, a, b)
    // The older copy and b still hold the payment of 100. The deletion must reach both, so the
    // debt is 3,400 + 2,300 + 100 = 5,800.
    for (const shop of [a, b])
      expect([books(shop).owes, await read(shop, 'rp_p0', 'offers')]).toEqual([5800, undefined])
  })

  test('counts once what was undone that day, and then at a counter that was away', async () => {
    const sale = await sellOnUdhaar(a, 1)
    await sync(a, b)
    const undo = async (shop: ShopController) => {
      accepted(await shop.db.returnBill(shop.sales.byUid(sale.uid)!.id))
      accepted(await shop.db.deleteCustomerPayment('rp_p0'))
    }
    await undo(a)
    await sync(a)
    putBack()
    await sync(a)
    // b has not heard that a undid the same bill and payment, and does it again. Counted twice,
    // the stock would be 17 and the debt 4,750 instead of 16 and 5,800.
    await undo(b)
    await sync(b, a, b)
    for (const shop of [a, b]) expect(books(shop)).toEqual({ stock: 16, owes: 5800, bills: 1 })
  })

  test('gets the day back from a backup when no device has it', async () => {
    const { bytes } = await exportBackup(a)
    putBack()
    await sellOnUdhaar(b, 1)
    await sync(b)
    expect(await restoreDatabase(b, bytes)).toBeUndefined()
    await sync(b)
    // The backup brings the day's bill of 2,300 and b adds its own of 1,150 to the 3,400 of the
    // copy, which makes 6,850. a does not sync here, so the day can come from the backup alone.
    expect(books(b)).toEqual({ stock: 15, owes: 6850, bills: 2 })
  })
})

test('an article renamed on one device and stocked on the other is whole on both, and in their backup', async () => {
  const garments = (shop: ShopController) => shop.calls<typeof garmentsData>('garments')
  const stockOf = (shop: ShopController) =>
    articleProducts(shop, 'Kurta 2')
      .map(({ product }) => `${product.name}: ${product.stockQuantity}`)
      .sort()
  const row = { article: 'Kurta', category: '', colour: '', barcode: '', brand: '', season: '', purchase: 5, sale: 9 }
  const rows = ['S', 'M'].map((size) => ({ ...row, size, qty: 2 }))
  accepted(await garments(a).importArticles([{ ...row, rows }]))
  await sync(a, b)
  const variants = articleProducts(a, 'Kurta')
  const values = storedArticleValues('Kurta', variants)
  const renamed = articleEntry({ ...values, name: 'Kurta 2' }, { isNew: false, variants, values }, [], 'bill')
  accepted(await garments(a).saveArticle(renamed))
  // This device has not heard of the new name, so the size is found under the old one. Its stock
  // grows from 2 to 5 while the other device renames it.
  const small = articleProducts(b, 'Kurta').find(({ variant }) => variant.size === 'S')!
  accepted(await garments(b).saveArticleStock({ [small.product.id]: 3 }, ''))
  await sync(a, b, a)
  // A device that has not signed in, so what it shows comes from the backup and not from the
  // server.
  const restored = await openShop()
  expect(await restoreDatabase(restored, (await exportBackup(b)).bytes)).toBeUndefined()
  for (const shop of [a, b, restored]) expect(stockOf(shop)).toEqual(['Kurta 2 - M: 2', 'Kurta 2 - S: 5'])
})

test('a print job that one device moves on keeps the payment, the proof and the note that the other adds', async () => {
  const [press, counter] = [new PrintKhata(a), new PrintKhata(b)]
  const cust = accepted(await counter.db.addRecord(customers.name, 'cust_1', { name: 'Madina Sweets' }))
  const { order, pay } = orderTaker(counter, cust, 1)
  const { uid } = await order(3000, {}, 1000)
  await sync(b, a)
  accepted(await press.db.changeOrder(uid, { status: 'printing' }))
  accepted(await press.db.addProofPhoto(uid, 'data:image/jpeg;base64,AAAA'))
  await pay(500)
  accepted(await counter.db.addProofPhoto(uid, 'data:image/jpeg;base64,BBBB'))
  accepted(await counter.db.changeOrder(uid, { note: 'Matt finish' }))
  await sync(a, b, a)
  for (const khata of [press, counter]) {
    const job = khata.get(orders, uid)!
    expect(job).toMatchObject({ status: 'printing', note: 'Matt finish' })
    // The order is for 3,000 with 1,000 paid at once. The 500 paid after the devices parted leaves
    // 1,500 open, for the job and for the customer alike.
    expect([khata.openAmount(job), khata.balance(cust)]).toEqual([1500, 1500])
    // One photo came from each device, and neither may replace the other.
    expect(await khata.db.proofPhotosOf(uid)).toHaveLength(2)
  }
})

import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { gunzipSync } from 'node:zlib'
import { expect, onTestFinished, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import type { Ports } from '#core/shop/ports.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { lanOff } from '#core/sync/testLan.ts'
import { restaurantCalls } from '#editions/restaurant/calls.ts'
import { fetchAnswering } from '#hub/api/testServer.ts'
import { commit } from '#hub/store/commit.ts'
import { readDocument } from '#hub/store/storedDocuments.ts'
import { copyStore, putBack } from '../simulation/storeCopy.ts'
import * as thisVersion from './program.ts'

type Program = typeof thisVersion

async function lastRelease(): Promise<Program> {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-release-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = join(folder, 'program.mjs')
  writeFileSync(file, gunzipSync(readFileSync(join(import.meta.dirname, 'program.mjs.gz'))))
  return import(pathToFileURL(file).href)
}

const address = 'https://shop.example/api/'

/** A device of that version, signed in. */
async function open(program: Program, send: typeof fetch) {
  const { ShopStore, ShopController, nodeFiles, coreData, restaurantData, localLink, syncNow } = program
  const store = new ShopStore(nodeFiles(), [coreData, restaurantData])
  const session = { uid: 'a', email: 'a@shop.pk', verified: true, token: 't', refreshToken: 'r', renewAt: 8e15 }
  store.run('setPreferences', [{ server_url: address, [`auth_session_${address}`]: JSON.stringify(session) }])
  const ports = { notice: () => {}, warn: console.error, lan: lanOff, fetch: send } as Partial<Ports> as Ports
  const shop: ShopController = new ShopController(localLink(store), ports)
  onTestFinished(() => {
    shop.end()
    store.close()
  })
  await shop.readPreferences()
  await shop.readLists().all
  return {
    shop,
    order: async (key: string) =>
      accepted(await restaurantCalls(shop).createOrder(key, { type: 'take', lines: [dish(key)] })),
    addRound: async (key: string) => accepted(await restaurantCalls(shop).addOrderRound(key, 'order_one', [dish(key)])),
    sync: () => syncNow(shop),
    orders: () =>
      Object.fromEntries(
        shop.docs
          .of(program.restaurantOrders)
          .rows.map(({ uid, no, lines }) => [uid, `#${no} ${lines.map(({ id }) => id).join(' ')}`]),
      ),
  }
}

const dish = (id: string) => ({ id, m: '', n: id, s: '', p: 500, c: 0, q: 1, note: '', st: 'Kitchen', r: 1 })

/** Twice, so that each has what the others sent. */
async function syncAll(devices: Awaited<ReturnType<typeof open>>[]): Promise<void> {
  for (const device of [...devices, ...devices]) await device.sync()
}

test.each(['this version', 'the last release'])(
  'devices of both versions hold the same orders at a server of %s',
  async (version) => {
    const last = await lastRelease()
    const server = version === 'this version' ? thisVersion : last
    const store = new server.HubStore(':memory:', { forwards: false })
    onTestFinished(() => store.close())
    const send = fetchAnswering((request) => server.answerFromStore(store, request) ?? {})
    const [a, b, old] = [await open(thisVersion, send), await open(thisVersion, send), await open(last, send)]
    await a.order('one')
    await syncAll([a, old, b])
    await old.addRound('later')
    await syncAll([old, a, b])
    // Two people at once: each takes an order, and adds to the one that is there.
    await b.order('two')
    await a.order('three')
    await a.addRound('a')
    await b.addRound('c')
    await syncAll([b, a, old])
    await old.addRound('old')
    await syncAll([old, a, b])
    const orders = { order_one: '#1 one later c a old', order_two: '#2.2 two', order_three: '#2 three' }
    expect([a, b, old].map((device) => device.orders())).toEqual([orders, orders, orders])
  },
)

test('a Main device of the last release passes on what it does not know', async () => {
  const last = await lastRelease()
  const [main, server] = [new last.HubStore(':memory:'), new thisVersion.HubStore(':memory:', { forwards: false })]
  onTestFinished(() => [main, server].forEach((store) => void store.close()))
  const send = fetchAnswering((request) => last.answerFromStore(main, request) ?? {})
  const [a, b] = [await open(thisVersion, send), await open(thisVersion, send)]
  await a.order('one')
  await syncAll([a, b])
  await a.addRound('a')
  await b.addRound('b')
  await syncAll([a, b])
  for (const { op_key, writes } of main.database.all<Record<string, string>>('SELECT * FROM outbox ORDER BY seq'))
    commit(server, JSON.parse(writes), op_key)
  expect(readDocument(server, 'qd_ord', 'order_one').data?.lines).toMatchObject([
    { id: 'one' },
    { id: 'a' },
    { id: 'b' },
  ])
})

test.each([
  ['this version', 'this version', 'the last release'],
  ['this version', 'this version', 'this version'],
  ['the last release', 'this version', 'this version'],
  ['this version', 'the last release', 'this version'],
])('a bill that comes back at counters of %s and %s counts once at a server of %s', async (...versions) => {
  const last = await lastRelease()
  const [first, second, server] = versions.map((version) => (version === 'this version' ? thisVersion : last))
  const store = new server.HubStore(':memory:', { forwards: false })
  onTestFinished(() => store.close())
  const send = fetchAnswering((request) => server.answerFromStore(store, request) ?? {})
  const [a, b] = [await open(first, send), await open(second, send)]
  const soap = accepted(
    await a.shop.db.saveProductEntry({ product: { name: 'Soap', salePrice: 10, stockQuantity: 50 } }),
  )
  const ali = accepted(await a.shop.db.addCustomer({ name: 'Ali' }))
  const terms = { customer: 'Ali', paymentMethod: 'Udhaar', cashReceived: 0 }
  const { uid } = accepted(await a.shop.db.checkout(testBill('bill', [[soap, 5]], terms)))
  await syncAll([a, b])
  for (const { shop } of [a, b]) accepted(await shop.db.returnBill(shop.sales.byUid(uid)!.id))
  await syncAll([a, b])
  for (const { shop } of [a, b]) {
    expect(shop.products.byUid(soap.uid)!.stockQuantity).toBe(50)
    expect(shop.customers.byUid(ali.uid)!.balanceToGet).toBe(0)
  }
})

test.each([
  ['this version', 'this version'],
  ['this version', 'the last release'],
  ['the last release', 'this version'],
  ['the last release', 'the last release'],
])(
  'a server that is put back to an older copy has again what counters of %s and %s have sold since',
  async (...versions) => {
    const last = await lastRelease()
    const [first, second] = versions.map((version) => (version === 'this version' ? thisVersion : last))
    const store = new thisVersion.HubStore(':memory:', { forwards: false })
    onTestFinished(() => store.close())
    const send = fetchAnswering((request) => thisVersion.answerFromStore(store, request) ?? {})
    const devices = [await open(first, send), await open(second, send)]
    const [{ shop }] = devices
    const soap = accepted(
      await shop.db.saveProductEntry({ product: { name: 'Soap', salePrice: 10, stockQuantity: 50 } }),
    )
    await syncAll(devices)
    const copy = copyStore(store)
    const sell = async (round: number) => {
      for (const [number, device] of devices.entries())
        accepted(await device.shop.db.checkout(testBill(`bill${round}${number}`, [[soap, 2]])))
    }
    await sell(1)
    await syncAll(devices)
    putBack(store, copy)
    await sell(2)
    await syncAll(devices)
    for (const device of devices) expect(device.shop.products.byUid(soap.uid)!.stockQuantity).toBe(42)
  },
)

/** A store that goes from one version to the other, and back. */
function storeOf(first: Program) {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-store-'))
  const path = join(folder, 'store.sqlite')
  let answer: typeof thisVersion.answerFromStore
  let store: InstanceType<typeof thisVersion.HubStore>
  const use = (program: Program) => {
    store?.close()
    store = new program.HubStore(path)
    answer = program.answerFromStore
  }
  onTestFinished(() => {
    store.close()
    rmSync(folder, { recursive: true })
  })
  use(first)
  return { use, send: fetchAnswering((request) => answer(store, request) ?? {}) }
}

test('stock and khata stay right when the store that devices sync with is updated, and when it is not', async () => {
  const last = await lastRelease()
  const { use, send } = storeOf(last)
  const devices = [await open(thisVersion, send), await open(thisVersion, send), await open(last, send)]
  const [{ shop }] = devices
  const soap = accepted(await shop.db.saveProductEntry({ product: { name: 'Soap', salePrice: 10, stockQuantity: 50 } }))
  accepted(await shop.db.addCustomer({ name: 'Ali' }))
  const terms = { customer: 'Ali', paymentMethod: 'Udhaar', cashReceived: 0 }
  await syncAll(devices)
  for (const [round, program] of [last, thisVersion, last, thisVersion].entries()) {
    use(program)
    for (const [number, device] of devices.entries())
      accepted(await device.shop.db.checkout(testBill(`bill${round}${number}`, [[soap, 2]], terms)))
    await syncAll(devices)
    for (const device of devices) expect(device.shop.products.byUid(soap.uid)!.stockQuantity).toBe(50 - 6 * (round + 1))
  }
  for (const { shop } of devices) expect(shop.customers.rows[0].balanceToGet).toBe(240)
})

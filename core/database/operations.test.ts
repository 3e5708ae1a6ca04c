import { MessageChannel } from 'node:worker_threads'
import { afterEach, expect, expectTypeOf, onTestFinished, test, vi } from 'vitest'
import { coreData } from '../data.ts'
import { testBill } from '../sales/checkout/testBill.ts'
import type { Ports } from '../shop/ports.ts'
import { ShopController } from '../shop/ShopController.ts'
import { nodeFiles } from './files/nodeFiles.ts'
import { localLink } from './localLink.ts'
import { type Data, defineData } from './operations.ts'
import { accepted, type Refused, refusalOf, refuse } from './refusal.ts'
import { ShopStore } from './ShopStore.ts'
import type { Tx } from './Tx.ts'
import { serveStore, workerLink } from './workerLink.ts'

const checkout = (_tx: Tx, loaves: number) => (loaves > 0 ? loaves : refuse('Tadaad likhein'))

function brokenRule(): never {
  throw new TypeError('Nobody expected this')
}

const bakery = defineData({
  name: 'bakery',
  operations: [{ writes: { checkout, brokenRule } }, { reads: { count: checkout } }],
})

const openStore = (...data: Data[]) => new ShopStore(nodeFiles(), [coreData, ...data])

function openBakery() {
  const notice = vi.fn()
  const shop = new ShopController(localLink(openStore(bakery)), { notice } as unknown as Ports)
  return { shop, notice, db: shop.calls<typeof bakery>('bakery') }
}

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('an edition may use a name of the core, but no name twice', async () => {
  const { shop, db } = openBakery()
  expect(await db.checkout(3)).toBe(3)
  expect(await shop.db.checkout(testBill('a', []))).toEqual({ refused: 'Cart khali hai.' })
  const twice = { name: 'bakery', operations: [{ writes: { checkout } }, { reads: { checkout } }] }
  expect(() => openStore(twice)).toThrow('Two operations are named bakery.checkout.')
})

test('only a write answers with a refusal, as its type says', async () => {
  const { db } = openBakery()
  expectTypeOf(db.checkout).returns.resolves.toEqualTypeOf<number | Refused>()
  expectTypeOf(db.count).returns.resolves.toEqualTypeOf<number>()
  expect(await db.checkout(0)).toEqual({ refused: 'Tadaad likhein' })
  await expect(db.checkout(0).then(accepted)).rejects.toMatchObject({ name: 'Refusal', message: 'Tadaad likhein' })
  await expect(db.count(0)).rejects.toThrow('Tadaad likhein')
})

test('a refusal that the caller ignores is shown to the user, one that it reads is not', async () => {
  vi.useFakeTimers()
  const { db, notice } = openBakery()
  refusalOf(await db.checkout(0))
  vi.runAllTimers()
  expect(notice).not.toHaveBeenCalled()
  await db.checkout(0)
  vi.runAllTimers()
  expect(notice.mock.calls).toEqual([['Tadaad likhein', true]])
})

test("an unexpected error in the worker reaches the page's console with its stack", async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { port1, port2 } = new MessageChannel()
  onTestFinished(() => port1.close())
  serveStore(port1 as unknown as Worker, async () => openStore(bakery))
  const link = workerLink(port2 as unknown as Worker, [])

  await link.run('bakery.checkout', [0])
  expect(logged).not.toHaveBeenCalled()

  const stack = expect.stringMatching(/Nobody expected this\s+at .*brokenRule/)
  await expect(link.run('bakery.brokenRule', [])).rejects.toMatchObject({ name: 'TypeError', stack })
  expect(logged).toHaveBeenCalledExactlyOnceWith(expect.any(String), stack)
})

test('a page that found the shop open in another window takes it only when the user tries again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { port1, port2 } = new MessageChannel()
  onTestFinished(() => port1.close())
  const open = vi.fn(async () => openStore(bakery)).mockRejectedValueOnce(new Error('busy'))
  serveStore(port1 as unknown as Worker, open)
  const link = workerLink(port2 as unknown as Worker, [])
  await expect(link.readPreferences()).rejects.toThrow('busy')
  expect([await link.hasFiles(), open.mock.calls.length]).toEqual([true, 1])
  await link.readPreferences()
  expect(open).toHaveBeenCalledTimes(2)
})

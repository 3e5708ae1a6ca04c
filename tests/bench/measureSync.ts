import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { login, register } from '#core/account/signIn.ts'
import type { DatabaseLink } from '#core/database/DatabaseLink.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { accepted } from '#core/database/refusal.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { billAddOns } from '#core/sales/billAddOns.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { openServer } from '#server/api.ts'
import { allData } from '#web/data.ts'
import { listen, openDevice } from '../openDevice.ts'
import { type ShopFiller, writeShop } from './fiveYearShop.ts'

interface Exchange {
  took: number
  /** processor time of both devices and the server, which a busy machine does not lengthen as much */
  processor: number
  /** nineteen of twenty sales meanwhile took no longer, with their wait for the sync; here the server shares their thread */
  sale: number
}

const countOf = (shop: ShopController) => shop.sales.rows.length + shop.docs.of(billAddOns).rows.length

/** As with the page's worker, a press can come between two operations of the sync. */
function takeTurns(link: DatabaseLink): void {
  const { run, readDocs, readTable } = link
  link.run = (...args) => setImmediate().then(() => run(...args))
  link.readDocs = (...args) => setImmediate().then(() => readDocs(...args))
  link.readTable = (...args) => setImmediate().then(() => readTable(...args))
}

/** Sells all the time until the work is done. */
async function measure(shop: ShopController, work: Promise<unknown>): Promise<Exchange> {
  // A product may be sold out, or arrive before its stock.
  await shop.db.setPreferences({ allow_negative_stock: true })
  const begun = performance.now()
  const cpuBefore = process.cpuUsage()
  const sales: number[] = []
  let took = 0
  void work.finally(() => {
    took = performance.now() - begun
  })
  while (!took) {
    const pressed = performance.now() + 100
    await new Promise((resolve) => setTimeout(resolve, 100))
    const product = shop.products.rows[sales.length % 50]
    if (!product) continue
    accepted(await shop.db.checkout(testBill(randomUUID(), [[product, 1]])))
    sales.push(performance.now() - pressed)
  }
  const { user, system } = process.cpuUsage(cpuBefore)
  const sale = sales.sort((a, b) => a - b)[Math.floor(sales.length * 0.95)] ?? 0
  return { took, processor: (user + system) / 1000, sale }
}

/** A shop uploads all it has to an empty server, and a second device gets it. Both go on selling. */
export async function measureSync(
  folder: string,
  fill: (shop: ShopFiller) => void,
): Promise<{ upload: Exchange; download: Exchange }> {
  const files = (device: string) => new ShopStore(nodeFiles(join(folder, device)), allData)
  writeShop(join(folder, 'first'), 'general', fill)
  const api = openServer({ folder: join(folder, 'server') })
  const { address, close } = await listen((request, response) => api.handle(request, response))
  const [first, second] = [await openDevice(files('first'), address), await openDevice(files('second'), address)]
  const [email, password] = ['a@shop.pk', 'secret1']
  for (const device of [first, second]) takeTurns(device.link)
  const wanted = countOf(first)
  await register(first, email, password, first.profile!)
  const upload = await measure(first, syncNow(first))
  await login(second, email, password)
  const download = await measure(second, syncNow(second))
  if (countOf(second) < wanted) throw new Error(`The second device got ${countOf(second)} of ${wanted} records.`)
  for (const device of [first, second]) {
    device.end()
    await device.link.close()
  }
  close()
  api.close()
  return { upload, download }
}

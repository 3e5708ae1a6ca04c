import { join } from 'node:path'
import { login, register } from '../../core/account/signIn.ts'
import { nodeFiles } from '../../core/database/files/nodeFiles.ts'
import { ShopStore } from '../../core/database/ShopStore.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { syncNow } from '../../core/sync/runs/sync.ts'
import { openServer } from '../../server/api.ts'
import { allData } from '../../web/data.ts'
import { listen, openDevice } from '../openDevice.ts'
import { writeShop } from './fiveYearShop.ts'

interface Exchange {
  took: number
  /** how long a sale took meanwhile */
  sale: number
}

/** Sells all the time until the work is done. */
async function measure(shop: ShopController, work: Promise<unknown>): Promise<Exchange> {
  const begun = performance.now()
  const sales: number[] = []
  let took = 0
  void work.finally(() => {
    took = performance.now() - begun
  })
  while (!took) {
    await new Promise((resolve) => setTimeout(resolve, 100))
    const product = shop.products.rows[sales.length % 50]
    if (!product) continue
    const pressed = performance.now()
    const lines = [{ productId: product.id, productName: product.name, quantity: 1, salePrice: 100 }]
    await shop.db.addSale({ billNumber: 'x', grandTotal: 100 }, lines, true)
    sales.push(performance.now() - pressed)
  }
  return { took, sale: sales.sort((a, b) => a - b)[sales.length >> 1] ?? 0 }
}

/** A shop with a year of bills uploads to an empty server, and a second device gets all of it. Both go on selling. */
export async function measureSync(folder: string): Promise<{ upload: Exchange; download: Exchange }> {
  const files = (device: string) => new ShopStore(nodeFiles(join(folder, device)), allData)
  writeShop(join(folder, 'first'), 'shop.db', { products: 20_000, bills: 40_000, customers: 3_000, documents: 1_000 })
  const api = openServer({ folder: join(folder, 'server') })
  const { address, close } = await listen((request, response) => api.handle(request, response))
  const [first, second] = [await openDevice(files('first'), address), await openDevice(files('second'), address)]
  const [email, password] = ['a@shop.pk', 'secret1']
  await register(first, email, password, first.profile!)
  const upload = await measure(first, syncNow(first))
  await login(second, email, password)
  const download = await measure(second, syncNow(second))
  if (second.sales.rows.length < 40_000) throw new Error(`The second device got ${second.sales.rows.length} bills.`)
  for (const device of [first, second]) {
    device.end()
    await device.link.close()
  }
  close()
  api.close()
  return { upload, download }
}

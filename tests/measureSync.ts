/*
 * Measures a full upload and a full download between two shops and a local server, all in one
 * process and in a temporary folder. The first shop is filled inside its own store, registers and
 * uploads; the second logs in to the same account and downloads. `measure` times the work while
 * `sellDuring` keeps adding sales on the same device, which shows how far syncing slows the
 * counter.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { localLink } from '../core/database/localLink.ts'
import { nodeFiles } from '../core/database/nodeFiles.ts'
import { ShopStore } from '../core/database/ShopStore.ts'
import type { Tx } from '../core/database/Tx.ts'
import { operations } from '../core/operations/operations.ts'
import { products } from '../core/records/product.ts'
import { saleItems, sales } from '../core/records/sale.ts'
import { login, register } from '../core/shop/account.ts'
import type { Doors } from '../core/shop/doors.ts'
import { lanOff } from '../core/shop/lanClient.ts'
import { ShopController } from '../core/shop/ShopController.ts'
import { syncNow } from '../core/shop/sync.ts'
import { openServer } from '../server/api.ts'

/*
 * A shop of 20,000 products and a year of sales uploads to an empty server, and a second device gets all of it. Both go
 * on selling meanwhile. Prints how long it took, and how long the sales did.
 */
const productCount = 20_000
/**
 * With 365 days and 3 lines a bill this makes 36,500 sales and 109,500 sale items.
 */
const billsADay = 100
const linesABill = 3

function fill(tx: Tx): void {
  for (let number = 1; number <= productCount; number++) {
    const price = 10 + (number % 900)
    const product = { name: `Item ${number}`, barcode: `89${number}`, salePrice: price, purchasePrice: price * 0.8 }
    tx.insert(products, products.make({ ...product, stockQuantity: 1000, uid: tx.newUid(), createdAt: tx.now }))
  }
  for (let bill = 1; bill <= 365 * billsADay; bill++) {
    // Bills are spread evenly backwards from now: bill 250 is two and a half days old, the last
    // one 365 days.
    const timestamp = tx.now - Math.floor((bill / billsADay) * 86_400_000)
    const sale = tx.insert(
      sales,
      sales.make({ uid: tx.newUid(), billNumber: `K7M-${bill}`, timestamp, grandTotal: 300, amountPaid: 300 }),
    )
    for (let line = 1; line <= linesABill; line++) {
      const productId = ((bill * 7 + line * 31) % productCount) + 1
      const item = { saleId: sale.id, saleUid: sale.uid, productId, productName: `Item ${productId}`, quantity: 1 }
      tx.insert(saleItems, saleItems.make({ ...item, uid: tx.newUid(), salePrice: 100, totalPrice: 100 }))
    }
  }
}

async function openDevice(folder: string, address: string): Promise<ShopController> {
  const store = new ShopStore(nodeFiles(folder), { ...operations, fill })
  // Only these three doors exist here. The cast hides that any other would be undefined.
  const doors = { notice: () => {}, feedback: () => {}, lan: lanOff } as Partial<Doors> as Doors
  const shop = new ShopController(localLink(store), doors)
  await shop.readPreferences()
  await shop.readLists().all
  await shop.prefs.set({ server_url: address })
  return shop
}

/** Sells all the time until the work is done; gives the times of the sales in milliseconds, the longest last. */
async function sellDuring(shop: ShopController, work: Promise<unknown>): Promise<number[]> {
  const times: number[] = []
  let isDone = false
  void work.finally(() => {
    isDone = true
  })
  while (!isDone) {
    // The flag is looked at only between sales, so the measured time can include up to this pause
    // and one more sale after the work is done.
    await new Promise((resolve) => setTimeout(resolve, 100))
    // Goes round the first 50 products. A device whose list is still empty sells nothing and looks
    // again after the next pause.
    const product = shop.products.rows[times.length % 50]
    if (!product) continue
    const begun = performance.now()
    const lines = [{ productId: product.id, productName: product.name, quantity: 1, salePrice: 100 }]
    await shop.db.addSale({ billNumber: 'x', grandTotal: 100 }, lines, true)
    times.push(performance.now() - begun)
  }
  return times.sort((a, b) => a - b)
}

async function measure(what: string, shop: ShopController, work: () => Promise<unknown>): Promise<void> {
  const begun = performance.now()
  const times = await sellDuring(shop, work())
  const seconds = ((performance.now() - begun) / 1000).toFixed(1)
  // The middle one of the sorted times, so a few slow sales do not shift it; 0 if nothing was
  // sold.
  const middle = times[Math.floor(times.length / 2)] ?? 0
  const longest = times.at(-1) ?? 0
  console.log(
    `${what}: ${seconds} s; ${times.length} sales meanwhile, usually ${middle.toFixed(1)} ms, at most ${longest.toFixed(1)} ms`,
  )
  console.log(`  ${shop.sync.text}`)
}

const folder = mkdtempSync(join(tmpdir(), 'measure-sync-'))
let http: Server | undefined
try {
  const api = openServer({ folder: join(folder, 'server') })
  http = createServer((request, response) => api.handle(request, response))
  // Port 0 lets the system choose a free port, which is read back for the address.
  await new Promise<void>((done) => http!.listen(0, '127.0.0.1', done))
  const address = `http://127.0.0.1:${(http.address() as AddressInfo).port}/api/`
  const [first, second] = [await openDevice(join(folder, 'a'), address), await openDevice(join(folder, 'b'), address)]
  await first.calls<{ fill: typeof fill }>().fill()
  // The lists were read when the store was still empty, so they are read again.
  await first.readLists().all
  const profile = { shopName: 'S', ownerName: '', mobile: '', city: '', email: 'a@b.pk', businessType: 'general' }
  await register(first, 'a@b.pk', 'secret1', { ...profile, createdAt: 1 })
  await measure('Upload', first, () => syncNow(first))
  await login(second, 'a@b.pk', 'secret1')
  await measure('Download', second, () => syncNow(second))
  // Sales were added during both measurements. The first device sends its own, the second fetches
  // them and sends its own, and the first fetches those; only then can the counts below be
  // compared.
  await syncNow(first)
  await syncNow(second)
  await syncNow(first)
  for (const list of ['products', 'sales', 'saleItems'] as const)
    console.log(`${list}: ${first[list].rows.length} and ${second[list].rows.length}`)
  api.close()
} finally {
  // Kept-alive connections are cut first, as they could hold up the closing of the server.
  http?.closeAllConnections()
  http?.close()
  rmSync(folder, { recursive: true })
}
process.exit()

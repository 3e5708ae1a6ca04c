/*
 * Checks stock counts, rate changes, grid edits and imports of many products against a test store,
 * and at the end the last supplier and the best sellers. Most tests first put goods into the store
 * with `data.do`, then run a bulk function through a `ShopController` and compare the shop's rows.
 * Some call the store's operations directly, where only the stored result matters. Each `openShop`
 * or `testShop` call makes its own store, so no test sees the goods of another.
 */
import { describe, expect, it } from 'vitest'
import { liveDoc } from '../../database/documents/documents.ts'
import { localLink } from '../../database/localLink.ts'
import { accepted } from '../../database/refusal.ts'
import { testShop } from '../../database/testShop.ts'
import { lastPurchaseByProduct } from '../../purchases/lastPurchaseByProduct.ts'
import { testBill } from '../../sales/checkout/testBill.ts'
import type { Ports } from '../../shop/ports.ts'
import { ShopController } from '../../shop/ShopController.ts'
import { extrasOf } from '../packsAndExtras.ts'
import type { Product } from '../product.ts'
import { packs, packUid } from '../productPack.ts'
import { changeRateByPercent, type RateRounding } from '../productRates.ts'
import { applyStockCount, bulkUpdatePrices, bulkUpdateProducts, importProducts } from './bulkInSlices.ts'
import { matchImportRows, type ProductImportRow } from './productImport.ts'

/**
 * The goods are saved before the controller reads its lists, so its rows hold them from the start.
 * `ids` and `product(at)` follow the order of the arguments.
 */
async function openShop(...goods: Partial<Product>[]) {
  const data = testShop()
  const made = goods.map((product) => data.do.saveProductEntry({ product }))
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  return {
    data,
    shop,
    ids: made.map((product) => product.id),
    // Looks the row up at each call, so an expectation after a write sees the present values, not
    // those from the opening.
    product: (at: number) => shop.products.get(made[at].id)!,
  }
}

/**
 * Matches against the products at the moment of the call, so a second import finds what the first
 * one added.
 */
const importList = (shop: ShopController, rows: readonly ProductImportRow[], replacesStock?: boolean) =>
  importProducts(shop, matchImportRows(rows, shop.products.rows), replacesStock)

describe('a stock count', () => {
  it('changes what differs, in slices that can be stopped', async () => {
    const { shop, ids, product } = await openShop(
      ...Array.from({ length: 250 }, (_, place) => ({ name: `p${place}`, stockQuantity: 10 })),
    )
    const steps: number[] = []
    const counted = new Map(
      ids.map((id, place) => {
        // 9.9996 is only 0.0004 off the stock of 10 and passes for no difference, like the exact
        // 10 beside it. The other 248 goods differ by 3.
        const counted = place === 0 ? 9.9996 : place === 1 ? 10 : 7
        return [id, { counted, stock: 10, corrected: 0 }]
      }),
    )
    const stop = new AbortController()
    const progress = (done: number) => {
      steps.push(done)
      // Stops from inside the progress call, after the second slice of 100: the last 50 goods are
      // not touched, and what is already written stays.
      if (done === 200) stop.abort()
    }
    // Of the 200 goods handled, the first two needed no change, which leaves 198; the progress
    // figures count them all the same.
    expect(await applyStockCount(shop, counted, { progress, signal: stop.signal })).toBe(198)
    expect(steps).toEqual([100, 200])
    // Places 199 and 200 stand on either side of the stop: the one is corrected to 7, the other
    // keeps 10.
    expect([0, 1, 2, 199, 200].map((place) => product(place).stockQuantity)).toEqual([10, 10, 7, 7, 10])
    expect(shop.stockMoves.where('productId', ids[2])[0]).toMatchObject({
      transactionType: 'ADJUSTMENT',
      note: 'Stock ginti (pehle 10, gina 7)',
      quantityChanged: -3,
    })
  })
})

describe('a change of rates', () => {
  it('takes the wholesale rate along only where it was the same', async () => {
    const same = { salePrice: 100, wholesalePrice: 100 }
    // Both sell at 100, but only the first has the same wholesale rate. Ten percent more makes
    // both of its rates 110, while the 90 of the second was set apart and stays.
    const { shop, product } = await openShop({ name: 'a', ...same }, { name: 'b', ...same, wholesalePrice: 90 })
    const change = { rate: 'sale', percent: 10, rounding: 0 } as const
    expect(await bulkUpdatePrices(shop, [product(0), product(1)], change)).toBe(2)
    expect(product(0)).toMatchObject({ salePrice: 110, wholesalePrice: 110 })
    expect(product(1)).toMatchObject({ salePrice: 110, wholesalePrice: 90 })
  })

  // Rounding goes to the nearest step, and 0 keeps paisas: 99.99 plus 5 % is 104.9895, so 104.99,
  // or 105 in steps of 5. A step must not turn the change round: 13 plus 5 % is 13.65, which would
  // round down to 10, so 13 stays; 16 less 5 % is 15.2, which would round up to 20, so 16 stays.
  // Nor may a small rate such as 2 round away to 0.
  it.each<[number, number, RateRounding, number]>([
    [99.99, 5, 0, 104.99],
    [99.99, 5, 5, 105],
    [104, -5, 10, 100],
    [13, 5, 10, 13],
    [16, -5, 10, 16],
    [2, 0.1, 10, 2],
    [0, 10, 1, 0],
  ])('makes %d with %d %% to steps of %d: %d', (rate, percent, rounding, now) => {
    expect(changeRateByPercent(rate, percent, rounding)).toBe(now)
  })
})

it('stores the edited cells of the grid and never empties a sale rate', async () => {
  const rates = { purchasePrice: 60, salePrice: 100, wholesalePrice: 100 }
  const { shop, ids, product } = await openShop(
    { name: 'a', ...rates },
    { name: 'b', ...rates },
    { name: 'c', ...rates },
  )
  // A purchase rate of 0 is stored, but a sale rate of 0 is passed over. The empty edit and the
  // unknown id 999 change nothing, so only two goods count.
  const edits = new Map([
    [ids[0], { sale: 120, rack: 'A1', purchase: 0 }],
    [ids[1], { sale: 0, wholesale: 0, mrp: 150 }],
    [ids[2], {}],
    [999, { sale: 5 }],
  ])
  expect(await bulkUpdateProducts(shop, edits)).toBe(2)
  // No wholesale rate was typed for the first product, so its old one, equal to the sale rate,
  // goes along to 120.
  expect(product(0)).toMatchObject({ purchasePrice: 0, salePrice: 120, wholesalePrice: 120 })
  expect(product(1)).toMatchObject({ purchasePrice: 60, salePrice: 100, wholesalePrice: 100 })
  expect([extrasOf(shop, product(0))?.rack, extrasOf(shop, product(1))?.mrp]).toEqual(['A1', 150])
})

it('leaves a carton the rate that was typed for it, until all rates rise', async () => {
  const { data, shop } = await openShop()
  const pack = { k: 'pack' as const, name: 'Carton', size: 12, rate: 6500, wsRate: 0 }
  const { id, uid } = data.do.saveProductEntry({ product: { name: 'Oil', salePrice: 600 }, pack })
  // Reads the carton from the store each time, under the key that `packUid` makes from its
  // product's `uid`.
  const carton = () => data.tx((tx) => liveDoc(tx, packs, packUid(uid)))
  await bulkUpdateProducts(shop, new Map([[id, { sale: 700 }]]))
  expect(carton()).toMatchObject({ rate: 6500 })
  // A rise in percent does reach the carton: 6500 becomes 7150. Its wholesale rate of 0 stays 0.
  data.do.bulkUpdatePrices([id], { rate: 'sale', percent: 10, rounding: 1 })
  expect(carton()).toMatchObject({ rate: 7150, wsRate: 0 })
})

it.each([
  ['that costs the same at wholesale', 0, 0],
  ['with a wholesale rate of its own', 6000, 6600],
])('raises a carton %s once when sale and wholesale rates rise', (_, wsRate, raised) => {
  const data = testShop()
  const product = { name: 'Oil', salePrice: 600, wholesalePrice: 550 }
  const pack = { name: 'Carton', size: 12, rate: 6500, wsRate }
  const { id, uid } = data.do.saveProductEntry({ product, pack })
  // Each pass raises its own rate of the carton. Were the sale rate raised in both, 6500 would end
  // at 7865 instead of 7150.
  for (const rate of ['sale', 'wholesale'] as const) data.do.bulkUpdatePrices([id], { rate, percent: 10, rounding: 1 })
  expect(data.tx((tx) => liveDoc(tx, packs, packUid(uid)))).toMatchObject({ rate: 7150, wsRate: raised })
})

describe('an import', () => {
  const stored = {
    name: 'Chawal',
    barcode: '11',
    category: 'Ration',
    unit: 'kg',
    salePrice: 100,
    wholesalePrice: 100,
    stockQuantity: 4,
  }
  const run = async (rows: ProductImportRow[], replaceStock = false) => {
    const opened = await openShop(stored)
    return { ...opened, counts: await importList(opened.shop, rows, replaceStock) }
  }

  it('keeps what the price list does not say', async () => {
    // The name matches despite capitals and blanks. The barcode 99 does not replace the stored 11,
    // and the stock of 50 is ignored because replacing was not asked for.
    const { counts, product } = await run([{ name: ' CHAWAL ', barcode: '99', salePrice: 120, stock: 50 }])
    expect(counts).toEqual({ added: 0, updated: 1, skipped: 0 })
    expect(product(0)).toMatchObject({ ...stored, salePrice: 120, wholesalePrice: 120 })
  })

  it('finds goods by their barcode that the list names otherwise, once for each batch', async () => {
    // Both rows reach the same product through barcode 11 and are applied in order, so the last
    // rate, 120, remains and the product counts twice as updated.
    const batches = [110, 120].map((salePrice) => ({ name: 'Chawal Basmati', barcode: '11', salePrice }))
    const { counts, product } = await run(batches)
    expect(counts).toEqual({ added: 0, updated: 2, skipped: 0 })
    expect(product(0).salePrice).toBe(120)
  })

  it('leaves a barcode that stands on two names to the goods that are called so', async () => {
    const { shop, product } = await openShop(stored)
    // Surf comes first with Chawal's barcode, yet must not take Chawal's place: it is added as a
    // product of its own, and the second import finds it by name.
    const rows = [
      { name: 'Surf', barcode: '11', salePrice: 350 },
      { name: 'Chawal', barcode: '11', salePrice: 110 },
    ]
    expect(await importList(shop, rows)).toEqual({ added: 1, updated: 1, skipped: 0 })
    expect(await importList(shop, rows)).toEqual({ added: 0, updated: 2, skipped: 0 })
    expect([product(0).salePrice, shop.products.rows.length]).toEqual([110, 2])
  })

  it('gives two packets of one name a price each, also when the list comes again', async () => {
    // The stored Surf has a barcode unlike those in the list. The row with 21 still takes it over
    // by name and leaves its barcode alone, so only 12 and 22 are added.
    const { shop } = await openShop(stored, { ...stored, name: 'Surf', barcode: '2000000000008' })
    const rows = [
      { name: 'Chawal', barcode: '11', salePrice: 110 },
      { name: 'Chawal', barcode: '12', salePrice: 520 },
      { name: 'Surf', barcode: '21', salePrice: 350 },
      { name: 'Surf', barcode: '22', salePrice: 680 },
    ]
    expect(await importList(shop, rows)).toEqual({ added: 2, updated: 2, skipped: 0 })
    expect(await importList(shop, rows)).toEqual({ added: 0, updated: 4, skipped: 0 })
    expect(shop.products.rows.map(({ barcode, salePrice }) => [barcode, salePrice]).sort()).toEqual([
      ['11', 110],
      ['12', 520],
      ['2000000000008', 350],
      ['22', 680],
    ])
  })

  it.each([
    ['no barcodes', undefined],
    ['"-" for a barcode', '-'],
    ['"N/A" for a barcode', 'N/A'],
  ])('gives each its own price again when a list with %s comes a second time', async (_, barcode) => {
    const { shop } = await openShop()
    // Five rows must stay five products on the second run. Two rows landing on one product would
    // leave another at its old rate, and a row without a match would add a sixth.
    const list = (raised: number) => [
      { name: 'Surf', barcode: '11', salePrice: 680 + raised },
      { name: 'Surf', barcode, salePrice: 350 + raised },
      { name: 'Chawal', barcode, salePrice: 510 + raised },
      { name: 'Surf', salePrice: 90 + raised },
      { name: 'Surf', barcode, salePrice: 170 + raised },
    ]
    for (const raised of [0, 30]) await importList(shop, list(raised))
    expect(shop.products.rows.map(({ name, salePrice }) => `${name} ${salePrice}`).sort()).toEqual([
      'Chawal 540',
      'Surf 120',
      'Surf 200',
      'Surf 380',
      'Surf 710',
    ])
  })

  it('replaces the stock when asked, and only where the list has one', async () => {
    // The name x differs from the stored one, so the row is found by its barcode, and the product
    // goes on being called Chawal.
    const rows = [{ name: 'x', barcode: '11', salePrice: 100, stock: 50, purchasePrice: 70 }]
    expect((await run(rows, true)).product(0)).toMatchObject({ name: 'Chawal', stockQuantity: 50, purchasePrice: 70 })
    expect((await run([{ ...rows[0], stock: undefined }], true)).product(0)).toMatchObject({ stockQuantity: 4 })
  })

  it('adds new products with a barcode of their own each, and leaves out rows without a rate', async () => {
    // Two new goods share barcode 77: the first keeps it, and the second gets a made one of 13
    // digits that starts with 2.
    const row = { barcode: '77', salePrice: 10, stock: 3 }
    const { counts, shop } = await run([
      { name: 'a', ...row },
      { name: 'b', ...row },
      { name: 'c', salePrice: 0 },
    ])
    expect(counts).toEqual({ added: 2, updated: 0, skipped: 1 })
    const [a, b] = shop.products.rows.filter((product) => product.name !== 'Chawal')
    expect(a).toMatchObject({ barcode: '77', unit: 'Pcs', wholesalePrice: 10, stockQuantity: 3, category: 'General' })
    expect(b.barcode).toMatch(/^2\d{12}$/)
  })
})

it('knows from whom a product was last bought, and what sells most', async () => {
  const { data, shop, ids, product } = await openShop({ name: 'a', stockQuantity: 9 }, { name: 'b', stockQuantity: 9 })
  const line = (q: number) => ({ u: product(0).uid, n: 'a', q, r: 10 * q, p: '', pq: 0 })
  for (const [place, name] of ['Purana', 'Naya'].entries()) {
    // Moves the clock on before each bill, so that Naya's purchase is clearly later than Purana's.
    data.source.time += 1000
    await shop.db.savePurchaseBill({ uid: name, supplierName: name, paid: 0, lines: [line(place + 1)] })
  }
  // Goods sent back to Purana are not a purchase, so Naya remains the last supplier, with a
  // quantity of 2.
  await shop.db.savePurchaseBill({ uid: 'back', isReturn: true, supplierName: 'Purana', paid: 0, lines: [line(1)] })
  const naya = shop.suppliers.rows.find((supplier) => supplier.name === 'Naya')!
  expect(lastPurchaseByProduct(shop).get(product(0).uid)).toEqual({ supplierUid: naya.uid, quantity: 2 })

  data.do.setPreferences({ allow_negative_stock: true })
  const sell = (uid: string, at: number, quantity: number) =>
    accepted(data.do.checkout(testBill(uid, [[product(at), quantity]])))
  sell('a', 0, 1)
  sell('b', 1, 2)
  // Without its return this bill would bring the first product to 6 sold and put it ahead; as it
  // is, 2 stands against 1.
  data.do.returnBill(sell('c', 0, 5).id)
  expect(data.do.topSellers(data.source.time)).toEqual([ids[1], ids[0]])
  // The starting time itself is included, so one millisecond later none of these sales is left.
  expect(data.do.topSellers(data.source.time + 1)).toEqual([])
})

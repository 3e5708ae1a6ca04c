import { expect, test } from 'vitest'
import { dayFigures, periodFigures } from '#core/closing/periodFigures.ts'
import { localLink } from '#core/database/localLink.ts'
import { accepted } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import type { BusinessType } from '#core/kinds.ts'
import type { Product } from '#core/products/product.ts'
import { extras } from '#core/products/productExtras.ts'
import { packs, packUid } from '#core/products/productPack.ts'
import { garmentVariants } from '#core/products/variants.ts'
import { billLineOf } from '#core/sales/billLine.ts'
import { addToCart, type Cart, changeCart, toggleWholesaleMode, updateCartLine } from '#core/sales/cart/cart.ts'
import { completeSale } from '#core/sales/checkout/completeSale.ts'
import { heldBills, holdBill, resumeHeldBill } from '#core/sales/held/holdAndResume.ts'
import { offers } from '#core/sales/offers/offer.ts'
import { creditNoteRemaining, creditNotesOf } from '#core/sales/returns/creditNote.ts'
import type { ExchangeInput } from '#core/sales/returns/exchange.ts'
import { exchangeFigures } from '#core/sales/returns/exchangeFigures.ts'
import { recordsOnPage } from '#core/sales/returns/recordsOnPage.ts'
import { readSoldBill } from '#core/sales/returns/soldBill.ts'
import type { Sale } from '#core/sales/sale.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'

const hour = 3_600_000
const monday = new Date(2026, 0, 12, 10).getTime()
const week = { start: monday - 10 * hour, end: monday + 158 * hour - 1 }

/** What one event changes on the paper account; what is not named stays as it was. */
interface Entry {
  cash?: number
  sale?: number
  profit?: number
  owed?: number
  notes?: number
  stock?: Record<string, number>
}

type Amount = Exclude<keyof Entry, 'stock'>

async function openWeek(kind: BusinessType, goods: Record<string, Partial<Product>>) {
  const data = testShop()
  data.source.time = monday
  data.do.upsertDoc({ collection: 'profile', uid: 'main', data: { businessType: kind } })
  const made = Object.entries(goods).map(([name, product]) =>
    data.do.saveProductEntry({ product: { name, wholesalePrice: product.salePrice, stockQuantity: 100, ...product } }),
  )
  const shop = new ShopController(localLink(data.store), {
    notice: () => {},
    warn: () => {},
  } as Partial<Ports> as Ports)
  await shop.readPreferences()
  await shop.readLists().all
  const of = (name: string) => shop.products.get(made.find((product) => product.name === name)!.id)!
  const paper: Record<Amount, number> = { cash: 0, sale: 0, profit: 0, owed: 0, notes: 0 }
  const shelf = Object.fromEntries(made.map(({ name, stockQuantity }) => [name, stockQuantity]))

  const books = () => {
    const { expected, sales, profit } = periodFigures(shop, week)
    const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)
    return {
      cash: expected,
      sale: sales,
      profit,
      owed: sum(shop.customers.rows.map((customer) => customer.balanceToGet)),
      notes: sum(creditNotesOf(shop).map(creditNoteRemaining)),
      stock: Object.fromEntries(made.map(({ id, name }) => [name, shop.products.get(id)!.stockQuantity])),
    }
  }

  /** Does something in the shop, writes it on the paper, and compares the two. */
  async function event<T>(what: string, { stock = {}, ...amounts }: Entry, act: () => Promise<T> | T): Promise<T> {
    data.source.time += hour / 4
    const answer = await act()
    for (const [key, amount] of Object.entries(amounts)) {
      paper[key as Amount] = roundMoney(paper[key as Amount] + amount)
    }
    for (const [name, pieces] of Object.entries(stock)) shelf[name] += pieces
    expect(books(), what).toEqual({ ...paper, stock: shelf })
    return answer
  }

  async function sell(lines: Record<string, number>, terms: Partial<Cart> = {}): Promise<Sale> {
    for (const [name, quantity] of Object.entries(lines)) addToCart(shop, of(name), quantity)
    changeCart(shop, terms)
    return accepted(await completeSale(shop))
  }

  /** As on the exchange's screen; it must have shown what was then given or taken. */
  async function exchange(sale: Sale, back: number[], taken: Record<string, number>, how: Partial<ExchangeInput> = {}) {
    const items = shop.saleItems.where('saleId', sale.id)
    const input: ExchangeInput = {
      uid: data.source.newUid(),
      oldSaleId: sale.id,
      returned: Object.fromEntries(items.map(({ id }, place) => [id, back[place] ?? 0])),
      newLines: Object.entries(taken).map(([name, quantity]) =>
        billLineOf({ product: of(name), quantity, wholesale: shop.cart.wholesaleMode }),
      ),
      ...{ onKhata: false, paidNow: 0, refundMode: 'cash' },
      ...how,
    }
    const records = recordsOnPage(shop)
    const { toPay, refund } = exchangeFigures(records, readSoldBill(records, sale, items, []), input)
    const result = accepted(await shop.db.completeExchange(input))
    expect([result.toPay, result.cashBack + (result.creditNote?.amount ?? 0)]).toEqual([toPay, refund])
    return shop.sales.get(result.newSaleId ?? 0)!
  }

  const evenings: [day: number, figures: unknown][] = []
  const day = () => new Date(data.source.time).setHours(0, 0, 0, 0)
  return {
    ...{ data, shop, of, event, sell, exchange },
    nextDay() {
      evenings.push([day(), dayFigures(shop, day())])
      data.source.time = new Date(day()).setHours(34)
    },
    /** No later day may change a closed one, and the days add up to the week. */
    endWeek() {
      evenings.push([day(), dayFigures(shop, day())])
      for (const [start, figures] of evenings) expect(dayFigures(shop, start)).toEqual(figures)
      const sum = evenings.reduce((total, [start]) => total + dayFigures(shop, start).sales, 0)
      expect(sum).toBeCloseTo(paper.sale)
    },
  }
}

const offer = (data: Record<string, unknown>) => offers.read({ collection: 'offers', uid: '', updatedAt: 0, data })

test('a week of a garment shop: offers, other sizes, notes spent and bills taken back', async () => {
  const kurta = { salePrice: 1500, purchasePrice: 900 }
  const { shop, of, event, sell, exchange, nextDay, endWeek } = await openWeek('garments', {
    'Kurta - M': kurta,
    'Kurta - L': kurta,
    'Kurta - XL': { ...kurta, salePrice: 1600 },
    Shawl: { salePrice: 2500, purchasePrice: 1500 },
    Socks: { salePrice: 200, purchasePrice: 120 },
    Tights: { salePrice: 150, purchasePrice: 100, category: 'Sock' },
  })
  for (const size of ['M', 'L', 'XL']) {
    await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta', size }, of(`Kurta - ${size}`).uid))
  }
  const eid = offer({ title: 'Eid', percent: 20, articles: ['Kurta'] })
  await shop.db.saveOffer('eid', eid, true)
  await shop.db.saveOffer('two', offer({ title: '2+1', kind: 'bxgy', buyQty: 2, freeQty: 1, category: 'Sock' }), true)
  await shop.db.updateProduct(of('Socks').id, { category: 'Sock' })

  let bill = await event(
    'a kurta in the sale',
    { cash: 1200, sale: 1200, profit: 300, stock: { 'Kurta - M': -1 } },
    () => sell({ 'Kurta - M': 1 }),
  )
  nextDay()
  await shop.db.saveOffer('eid', { ...eid, active: false }, false)
  bill = await event('another size costs nothing', { stock: { 'Kurta - M': 1, 'Kurta - L': -1 } }, () =>
    exchange(bill, [1], { 'Kurta - L': 1 }),
  )
  bill = await event(
    'a dearer size costs the difference',
    { cash: 100, sale: 100, profit: 100, stock: { 'Kurta - L': 1, 'Kurta - XL': -1 } },
    () => exchange(bill, [1], { 'Kurta - XL': 1 }),
  )
  bill = await event(
    'a dearer thing',
    { cash: 1200, sale: 1200, profit: 600, stock: { 'Kurta - XL': 1, Shawl: -1 } },
    () => exchange(bill, [1], { Shawl: 1 }),
  )
  nextDay()
  await event(
    'a cheaper thing, the rest on a credit note',
    { sale: -2300, profit: -920, notes: 2300, stock: { Shawl: 1, Socks: -1 } },
    () => exchange(bill, [1], { Socks: 1 }, { refundMode: 'credit' }),
  )
  const [note] = creditNotesOf(shop)
  const paidByNote = await event(
    'the note is spent',
    { cash: 200, sale: 2500, profit: 1000, notes: -2300, stock: { Shawl: -1 } },
    () => sell({ Shawl: 1 }, { creditNote: note.uid }),
  )
  nextDay()
  await event(
    'that bill is taken back whole',
    { cash: -200, sale: -2500, profit: -1000, notes: 2300, stock: { Shawl: 1 } },
    () => shop.db.returnBill(paidByNote.id),
  )
  const socks = await event(
    'three pairs for the price of two',
    { cash: 400, sale: 400, profit: 40, stock: { Socks: -3 } },
    () => sell({ Socks: 3 }),
  )
  const two = await event(
    'each brings a third of it back',
    { cash: -133.33, sale: -133.33, profit: -13.33, stock: { Socks: 1 } },
    () => exchange(socks, [1], {}),
  )
  const last = await event(
    'also the next one',
    { cash: -133.34, sale: -133.34, profit: -13.34, stock: { Socks: 1 } },
    () => exchange(two, [1], {}),
  )
  await event('and the last one the rest', { cash: -133.33, sale: -133.33, profit: -13.33, stock: { Socks: 1 } }, () =>
    exchange(last, [1], {}),
  )
  const third = await event('again three', { cash: 400, sale: 400, profit: 40, stock: { Socks: -3 } }, () =>
    sell({ Socks: 3 }),
  )
  const mixed = await event(
    'other goods for one of them',
    { cash: 16.67, sale: 16.67, profit: 36.67, stock: { Socks: 1, Tights: -1 } },
    () => exchange(third, [1], { Tights: 1 }),
  )
  await event('those bring their own price', { cash: -150, sale: -150, profit: -50, stock: { Tights: 1 } }, () =>
    exchange(mixed, [0, 1], {}),
  )
  nextDay()
  const udhaar = await event(
    'on udhaar',
    { sale: 4000, profit: 1600, owed: 4000, stock: { 'Kurta - M': -1, Shawl: -1 } },
    () => sell({ 'Kurta - M': 1, Shawl: 1 }, { customer: 'Ali', paymentMethod: 'Udhaar' }),
  )
  await event(
    'one of it back: the rest stays on the khata',
    { sale: -1500, profit: -600, owed: -1500, stock: { 'Kurta - M': 1 } },
    () => exchange(udhaar, [1], {}, { onKhata: true }),
  )
  await shop.db.saveOffer('eid', eid, false)
  const both = await event(
    'a kurta in the sale, and a shawl',
    { cash: 3700, sale: 3700, profit: 1300, stock: { 'Kurta - M': -1, Shawl: -1 } },
    () => sell({ 'Kurta - M': 1, Shawl: 1 }),
  )
  await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta 2026' }, of('Kurta - M').uid))
  await event(
    'the shawl back at its full price, though the kurta has another name now',
    { cash: -2500, sale: -2500, profit: -1000, stock: { Shawl: 1 } },
    () => exchange(both, [0, 1], {}),
  )
  endWeek()
})

test('a week of a general store: cartons, held bills, delivery, GST, new rates and a count by two', async () => {
  const { shop, data, of, event, sell, exchange, nextDay, endWeek } = await openWeek('general', {
    Oil: { salePrice: 560, purchasePrice: 500, unit: 'Litre' },
    Soap: { salePrice: 100, purchasePrice: 70 },
    Tea: { salePrice: 400, purchasePrice: 300 },
  })
  const carton = { k: 'pack' as const, productUid: of('Oil').uid, name: 'Carton', size: 12, rate: 6500, wsRate: 0 }
  await shop.db.upsertDoc(packs.write(carton, packUid(carton.productUid)))
  await shop.db.upsertDoc(extras.write({ k: 'px', gst: 18 }, `px_${of('Soap').uid}`))

  const cartons = await event(
    'two cartons and a litre',
    { cash: 13_560, sale: 13_560, profit: 1060, stock: { Oil: -25 } },
    async () => {
      addToCart(shop, of('Oil'), 1)
      updateCartLine(shop, of('Oil').id, { quantity: 24, pack: carton })
      return sell({ Oil: 1 })
    },
  )
  const kept = await event('one carton back', { cash: -6500, sale: -6500, profit: -500, stock: { Oil: 12 } }, () =>
    exchange(cartons, [12], {}),
  )
  expect(shop.saleItems.where('saleId', kept.id).map((item) => item.productName)).toEqual(['Oil (1 Carton)', 'Oil'])
  nextDay()
  await event('rates go up, cartons too', {}, () =>
    shop.db.bulkUpdatePrices([of('Oil').id], { rate: 'sale', percent: 10, rounding: 0 }),
  )
  await event('a carton at its new rate', { cash: 7150, sale: 7150, profit: 1150, stock: { Oil: -12 } }, async () => {
    addToCart(shop, of('Oil'), 1)
    updateCartLine(shop, of('Oil').id, { quantity: 12, pack: { ...carton, rate: 7150 } })
    return sell({})
  })
  const delivered = await event(
    'a held bill with delivery and a discount',
    { cash: 770, sale: 770, profit: 70, stock: { Soap: -5, Tea: -1 } },
    async () => {
      addToCart(shop, of('Tea'), 1)
      addToCart(shop, of('Soap'), 5)
      changeCart(shop, { discount: 180, charges: [{ n: 'Delivery', a: 50 }], customer: 'Sana' })
      await holdBill(shop, '')
      await sell({ Soap: 1 })
      await shop.db.returnBill(shop.sales.rows[0].id)
      await resumeHeldBill(shop, heldBills(shop)[0].id)
      return sell({})
    },
  )
  nextDay()
  const rest = await event(
    'the tea comes back: its price, less its discount',
    { cash: -320, sale: -320, profit: -20, stock: { Tea: 1 } },
    () => exchange(delivered, [1], {}),
  )
  await event('and the soap: the delivery stays', { cash: -400, sale: -400, profit: -50, stock: { Soap: 5 } }, () =>
    exchange(rest, [5], {}),
  )
  await shop.db.upsertDoc(shopSettings.write({ gstOn: true }, shopSettingsUid))
  const taxed = await event('with GST', { cash: 636, sale: 636, profit: 160, stock: { Soap: -2, Tea: -1 } }, () =>
    sell({ Soap: 2, Tea: 1 }),
  )
  await event('a soap back with its GST', { cash: -118, sale: -118, profit: -30, stock: { Soap: 1 } }, () =>
    exchange(taxed, [1], {}),
  )
  nextDay()
  const known = { stock: of('Soap').stockQuantity, corrected: of('Soap').corrected }
  const count = () => shop.db.applyStockCount([[of('Soap').id, { counted: known.stock - 10, ...known }]])
  await event('ten soaps are missing', { stock: { Soap: -10 } }, count)
  await event('somebody else had counted the same', {}, count)
  await event('old tea is thrown away', { stock: { Tea: -99 } }, () => shop.db.writeOffExpired(of('Tea').id, 99))
  expect(data.do.returnBill(cartons.id)).toBe(false)
  endWeek()
})

test('a week of a distributor: wholesale, faulty goods, and part of a bill on udhaar', async () => {
  const { shop, of, event, sell, exchange, nextDay, endWeek } = await openWeek('distributor', {
    Bulb: { salePrice: 300, wholesalePrice: 250, purchasePrice: 200 },
    Fan: { salePrice: 5000, wholesalePrice: 4500, purchasePrice: 4000 },
  })
  toggleWholesaleMode(shop)
  const bulbs = await event(
    'at the wholesale rate',
    { cash: 2500, sale: 2500, profit: 500, stock: { Bulb: -10 } },
    () => sell({ Bulb: 10 }),
  )
  nextDay()
  const replaced = await event('a faulty one for a good one', {}, () => exchange(bulbs, [1], { Bulb: 1 }))
  const items = shop.saleItems.where('saleId', replaced.id)
  expect(items.map(({ quantity, totalPrice }) => [quantity, totalPrice])).toEqual([
    [9, 2250],
    [1, 250],
  ])
  const fans = await event(
    'two fans on udhaar, part paid',
    { cash: 3000, sale: 9000, profit: 1000, owed: 6000, stock: { Fan: -2 } },
    () => sell({ Fan: 2 }, { customer: 'Haji', paymentMethod: 'Udhaar', cashReceived: 3000 }),
  )
  nextDay()
  const one = await event(
    'one fan back lowers the khata',
    { sale: -4500, profit: -500, owed: -4500, stock: { Fan: 1 } },
    () => exchange(fans, [1], {}, { onKhata: true }),
  )
  await event(
    'the other too: what was paid goes back',
    { cash: -3000, sale: -4500, profit: -500, owed: -1500, stock: { Fan: 1 } },
    () => exchange(one, [1], {}, { onKhata: true }),
  )
  expect(of('Fan').stockQuantity).toBe(100)
  endWeek()
})

test.each([
  ['in the sale', undefined, 1200],
  ['at a price of its own', 1000, 1000],
])('a kurta %s that was exchanged for another size is still worth what was paid for it', async (_, rate, paid) => {
  const kurta = { salePrice: 1500, wholesalePrice: 1300 }
  const goods = { 'Kurta - M': kurta, 'Kurta - L': kurta, Scarf: { salePrice: 500 }, Shawl: { salePrice: 2500 } }
  const { shop, of, sell, exchange } = await openWeek('garments', goods)
  for (const size of ['M', 'L'])
    await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta', size }, of(`Kurta - ${size}`).uid))
  await shop.db.saveOffer('eid', offer({ title: 'Eid', percent: 20, articles: ['Kurta'] }), true)
  await shop.db.saveOffer('scarf', offer({ title: 'Scarf', percent: 10, category: 'Scarf' }), true)
  await shop.db.updateProduct(of('Scarf').id, { category: 'Scarf' })
  addToCart(shop, of('Kurta - M'), 1)
  if (rate) updateCartLine(shop, of('Kurta - M').id, { quantity: 1, rate })
  const bill = await sell({ Scarf: 1, Shawl: 1 })
  // the counter sells at wholesale by then, or no longer
  const other = await exchange(bill, [1], { 'Kurta - L': 1 }, { offerWithout: rate ? [] : [of('Kurta - L').uid] })
  const items = shop.saleItems.where('saleId', other.id)
  const back = items.map(({ productName }) => (productName === 'Shawl' ? 1 : 0))
  expect((await exchange(other, back, {})).grandTotal).toBe(paid + 450)
})

test('goods sold in the sale of their category keep what was paid for them when they move to another', async () => {
  const goods = { Kurta: { salePrice: 1500 }, Shawl: { salePrice: 2500 }, Scarf: { salePrice: 500 } }
  const { shop, of, sell, exchange } = await openWeek('garments', goods)
  const moveTo = (category: string) => shop.db.updateProduct(of('Kurta').id, { category })
  await moveTo('Eid')
  await shop.db.saveOffer('eid', offer({ title: 'Eid', percent: 20, category: 'Eid' }), true)
  const bill = await sell({ Kurta: 1, Shawl: 1, Scarf: 1 })
  await moveTo('Summer')
  const kept = await exchange(bill, [0, 1], {})
  expect(kept.grandTotal).toBe(1200 + 500)
  expect((await exchange(kept, [0, 1], {})).grandTotal).toBe(1200)
})

test.each([
  ['one of "buy 1, get 1"', { buyQty: 1, freeQty: 1 }, 2, 1, 1, 750 + 350],
  ['both of "buy 1, get 1"', { buyQty: 1, freeQty: 1 }, 2, 2, 2, 700],
  ['three of "buy 2, get 2"', { buyQty: 2, freeQty: 2 }, 4, 4, 3, 1050],
])('who takes a cheaper size for %s has it at half price, too', async (...row) => {
  const [, rule, bought, back, taken, price] = row
  const goods = { 'Kurta - L': { salePrice: 1500 }, 'Kurta - S': { salePrice: 700 } }
  const { shop, of, sell, exchange } = await openWeek('garments', goods)
  for (const size of ['L', 'S'])
    await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta', size }, of(`Kurta - ${size}`).uid))
  await shop.db.saveOffer('eid', offer({ kind: 'bxgy', ...rule, articles: ['Kurta'] }), true)
  expect((await exchange(await sell({ 'Kurta - L': bought }), [back], { 'Kurta - S': taken })).grandTotal).toBe(price)
})

test.each([
  ['in a sale', { percent: 20 }, {}, 560, 1200],
  ['at the one price of all sizes', { kind: 'fixed', fixedPrice: 600 }, {}, 600, 600],
  ['at a bargain', undefined, { discount: 20, inPercent: true }, 560, 560 + 800],
])('another size for one bought %s costs what the two differ in by what is paid for them', async (...row) => {
  const [, rule, terms, small, large] = row
  const goods = { 'Kurta - L': { salePrice: 1500 }, 'Kurta - S': { salePrice: 700 } }
  const { shop, of, sell, exchange } = await openWeek('garments', goods)
  for (const size of ['L', 'S'])
    await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta', size }, of(`Kurta - ${size}`).uid))
  if (rule) await shop.db.saveOffer('eid', offer({ ...rule, articles: ['Kurta'] }), true)
  const bill = await exchange(await sell({ 'Kurta - L': 1 }, terms), [1], { 'Kurta - S': 1 })
  expect(bill.grandTotal).toBe(small)
  expect((await exchange(bill, [1], { 'Kurta - L': 1 })).grandTotal).toBe(large)
})

test('goods bring back the GST that was paid for them, and leave that of the others as it was', async () => {
  const goods = { 'Kurta - L': { salePrice: 1500 }, 'Kurta - S': { salePrice: 700 }, Shoes: { salePrice: 1000 } }
  const { shop, of, sell, exchange } = await openWeek('garments', goods)
  const beforeGst = await sell({ 'Kurta - L': 1 })
  await shop.db.upsertDoc(shopSettings.write({ gstOn: true }, shopSettingsUid))
  for (const size of ['L', 'S']) {
    const { uid } = of(`Kurta - ${size}`)
    await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta', size }, uid))
    await shop.db.upsertDoc(extras.write({ k: 'px', gst: 18 }, `px_${uid}`))
  }
  expect((await exchange(beforeGst, [1], { 'Kurta - S': 1 })).grandTotal).toBe(700)
  await shop.db.saveOffer('eid', offer({ percent: 50, articles: ['Shoes'] }), true)
  await shop.db.upsertDoc(garmentVariants.write({ article: 'Shoes' }, of('Shoes').uid))
  const bill = await sell({ 'Kurta - L': 1, Shoes: 1 })
  expect((await exchange(bill, [0, 1], {})).grandTotal).toBe(bill.grandTotal - 500)
})

test('the GST on goods that an offer made free stays theirs when something else is taken or comes back', async () => {
  const goods = { Soap: { salePrice: 100 }, Pen: { salePrice: 100 }, Cap: { salePrice: 50 } }
  const { shop, of, sell, exchange } = await openWeek('general', goods)
  await shop.db.upsertDoc(shopSettings.write({ gstOn: true }, shopSettingsUid))
  await shop.db.upsertDoc(extras.write({ k: 'px', gst: 18 }, `px_${of('Soap').uid}`))
  await shop.db.updateProduct(of('Soap').id, { category: 'Gift' })
  await shop.db.saveOffer('gift', offer({ percent: 100, category: 'Gift' }), true)
  const more = await exchange(await sell({ Soap: 1, Pen: 1 }), [], { Cap: 1 })
  expect([more.grandTotal, (await exchange(more, [0, 1], {})).grandTotal]).toEqual([159, 59])
})

test('a sold-out size that was deleted is still exchanged at what was paid for it, and keeps its GST', async () => {
  const goods = { 'Kurta - M': { salePrice: 1500 }, 'Kurta - L': { salePrice: 1500 }, Shoes: { salePrice: 1000 } }
  const { shop, of, sell, exchange } = await openWeek('garments', goods)
  await shop.db.upsertDoc(shopSettings.write({ gstOn: true }, shopSettingsUid))
  await shop.db.upsertDoc(extras.write({ k: 'px', gst: 5 }, `px_${of('Shoes').uid}`))
  for (const size of ['M', 'L']) {
    const { uid } = of(`Kurta - ${size}`)
    await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta', size }, uid))
    await shop.db.upsertDoc(extras.write({ k: 'px', gst: 18 }, `px_${uid}`))
  }
  const buy = () => sell({ 'Kurta - M': 1, Shoes: 1 }, { discount: 20, inPercent: true })
  const [one, other] = [await buy(), await buy()]
  await shop.db.deleteProduct(of('Kurta - M').id)
  expect((await exchange(one, [1], { 'Kurta - L': 1 })).grandTotal).toBe(one.grandTotal)
  expect((await exchange(other, [0, 1], {})).grandTotal).toBe(1200 * 1.18)
})

test.each([
  ['a dearer size in the sale of their category', false, 1530],
  ['another size at wholesale', true, 1500],
])('%s costs no more and no less because the old one was deleted', async (_, isWholesale, paid) => {
  const kurta = { salePrice: 1500, wholesalePrice: 1300 }
  const goods = { 'Kurta - M': kurta, 'Kurta - L': { salePrice: 1700, wholesalePrice: 1500 } }
  const { shop, of, sell, exchange } = await openWeek('garments', goods)
  for (const size of ['M', 'L']) {
    const { id, uid } = of(`Kurta - ${size}`)
    await shop.db.updateProduct(id, { category: 'Eid' })
    await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta', size }, uid))
  }
  if (isWholesale) toggleWholesaleMode(shop)
  else await shop.db.saveOffer('eid', offer({ percent: 10, category: 'Eid' }), true)
  const bill = await sell({ 'Kurta - M': 1 })
  // the counter sells at retail again
  if (isWholesale) toggleWholesaleMode(shop)
  await shop.db.deleteProduct(of('Kurta - M').id)
  expect((await exchange(bill, [1], { 'Kurta - L': 1 })).grandTotal).toBe(paid)
})

test.each([
  ['rounded off', { roundsOff: true }, { paid: 1740, socks: 992.58, inSmall: 1690.17 }],
  ['brought down by 50 more', { discount: 800 }, { paid: 1696, socks: 967.48, inSmall: 1647.43 }],
  [
    'sold at 40 % off on everything instead',
    { discount: 40, inPercent: true },
    { paid: 1497.6, socks: 597.6, inSmall: 1437.6 },
  ],
])('of a Kurta at half price and socks, %s, each comes back at what was paid for it', async (_, terms, is) => {
  const { shop, of, sell, exchange } = await openWeek('garments', {
    Kurta: { salePrice: 1500 },
    Small: { salePrice: 1400 },
    Socks: { salePrice: 996 },
  })
  for (const size of ['Kurta', 'Small'])
    await shop.db.upsertDoc(garmentVariants.write({ article: 'Kurta', size }, of(size).uid))
  await shop.db.saveOffer('eid', offer({ percent: 50, articles: ['Kurta'] }), true)
  const bill = await sell({ Kurta: 1, Socks: 1 }, terms)
  const socks = (await exchange(bill, [1, 0], {})).grandTotal
  const inSmall = await exchange(await sell({ Kurta: 1, Socks: 1 }, terms), [1, 0], { Small: 1 })
  expect({ paid: bill.grandTotal, socks, inSmall: inSmall.grandTotal }).toEqual(is)
})

import { expect, test } from 'vitest'
import { expenses } from '#core/closing/expense.ts'
import { localLink } from '#core/database/localLink.ts'
import type { RecordTable } from '#core/database/recordTable.ts'
import { testShop } from '#core/database/testShop.ts'
import { customers, suppliers } from '#core/khata/party.ts'
import { customerPayments, supplierPayments } from '#core/khata/partyPayment.ts'
import { udhaarAges } from '#core/khata/udhaarAges.ts'
import { products } from '#core/products/product.ts'
import { extras } from '#core/products/productExtras.ts'
import { garmentVariants } from '#core/products/variants.ts'
import { purchaseBills } from '#core/purchases/purchaseBill.ts'
import { billAddOns, billAddOnsUid } from '#core/sales/billAddOns.ts'
import { testBill } from '#core/sales/checkout/testBill.ts'
import { type Sale, saleItems, sales } from '#core/sales/sale.ts'
import { saleExtras, saleExtrasUid } from '#core/sales/saleExtras.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'
import { profitAndLoss, rankBy, salesBars, soldProducts } from './salesFigures.ts'
import { computeStockAnalytics } from './stockAnalytics.ts'
import { storeReport } from './storeReports.ts'
import type { Work } from './useFigures.ts'

const march = (day: number, hour = 12) => new Date(2026, 2, day, hour).getTime()
const days = (first: number, last: number) => ({ start: march(first, 0), end: march(last + 1, 0) - 1, name: 'March' })
const period = days(1, 20)
const now = march(20)

function result<T>(work: Work<T>): T {
  for (;;) {
    const step = work.next()
    if (step.done) return step.value
  }
}

type Line = [productUid: string, quantity: number, salePrice: number, purchasePrice: number]

/** Three bills in March, one of them returned, and one 31 days before `now`. */
async function marchShop(): Promise<ShopController> {
  const { do: press, store, tx } = testShop()
  tx((tx) => {
    const add = <R extends { id: number }>(table: RecordTable<R>, values: Partial<R>) =>
      tx.insert(table, table.make(values))
    const product = { purchasePrice: 100, lowStockAlert: 2, createdAt: march(-50) }
    add(products, { ...product, uid: 'm', name: 'Kurta M', category: 'Kurta', stockQuantity: -1 })
    add(products, { ...product, uid: 'l', name: 'Kurta L', category: 'Kurta', stockQuantity: 4 })
    add(products, { ...product, uid: 's', name: 'Shawl', category: 'Shawl', stockQuantity: 3 })
    const bill = (uid: string, timestamp: number, lines: Line[], more: Partial<Sale> = {}) => {
      const totalAmount = lines.reduce((sum, [, quantity, price]) => sum + quantity * price, 0)
      const totalCost = lines.reduce((sum, [, quantity, , cost]) => sum + quantity * cost, 0)
      const net = totalAmount - (more.discountAmount ?? 0)
      const sums = { totalAmount, totalCost, grandTotal: net, amountPaid: net, totalProfit: net - totalCost }
      const { id } = add(sales, { uid, timestamp, ...sums, ...more })
      for (const [productUid, quantity, salePrice, purchasePrice] of lines) {
        // every line names product 1, as the lines of a deleted product may
        const line = { saleId: id, productId: 1, productUid, productName: productUid, totalPrice: quantity * salePrice }
        add(saleItems, { ...line, uid: uid + productUid, quantity, salePrice, purchasePrice })
      }
    }
    bill('old', march(-11), [['l', 1, 300, 100]], { customerName: 'ALI', amountPaid: 0, balanceDue: 300 })
    bill(
      'a',
      march(1, 0),
      [
        ['m', 1, 400, 380],
        ['gone', 3, 200, 50],
      ],
      { discountAmount: 100 },
    )
    // with 50 for delivery
    bill('b', march(15), [['m', 1, 500, 380]], { grandTotal: 550, customerUid: 'ali', amountPaid: 0, balanceDue: 550 })
    bill('back', march(19), [['s', 2, 250, 100]], { isReturned: true })
    bill('late', march(22), [['gone', 7, 100, 60]], { isReturned: true, returnedAt: march(33) })
    bill(
      'offer',
      march(50),
      [
        ['m', 1, 400, 280],
        ['gone', 1, 400, 100],
      ],
      { discountAmount: 200 },
    )
    add(expenses, { uid: 'e50', category: 'Chai', amount: 50, dateTimestamp: period.end })
    add(expenses, { uid: 'e7', category: 'Chai', amount: 7, dateTimestamp: period.end + 1 })
    add(expenses, { uid: 'e500', category: 'Kiraya', amount: 500, dateTimestamp: march(2) })
    add(customers, { uid: 'ali', name: 'Ali', balanceToGet: 550 })
    add(customers, { uid: 'sana', name: 'Sana', balanceToGet: -20 })
    for (const [name, balanceToGive] of [
      ['Noor', 450],
      ['Purana', 70],
      ['Saaf', 0],
    ] as const) {
      add(suppliers, { uid: name.toLowerCase(), name, balanceToGive })
    }
  })
  const noor = { supplierUid: 'noor', supplierName: 'Noor & Sons' }
  for (const write of [
    billAddOns.write({ salesman: ' Imran ' }, billAddOnsUid('a')),
    billAddOns.write({ salesman: 'Imran' }, billAddOnsUid('back')),
    shopSettings.write({ comm: { imran: 2.5 } }, shopSettingsUid),
    customerPayments.write({ customerUid: 'ali', amount: 300, at: march(3) }),
    purchaseBills.write({ ...noor, at: march(2), ref: 'N-1', total: 1000, paid: 200 }),
    purchaseBills.write({ ...noor, at: march(4), kind: 'return', total: -100, paid: -50 }),
    purchaseBills.write({ ...noor, at: march(5), total: 9, deleted: true }),
    purchaseBills.write({ at: march(6), total: 80, paid: 80 }),
    supplierPayments.write({ supplierName: 'Noor', at: march(7), amount: 300 }),
    supplierPayments.write({ ...noor, at: march(-5), amount: 11 }),
    garmentVariants.write({ article: 'Kurta', size: 'M', color: 'White' }, 'm'),
    garmentVariants.write({ article: 'Kurta', size: 'L', color: 'white' }, 'l'),
    garmentVariants.write({ article: 'Shawl', size: '', color: 'Black' }, 's'),
    garmentVariants.write({ article: 'Kurta', size: 'XL', color: 'Red' }, 'gone'),
    extras.write({ brand: 'Gul' }, 'px_m'),
    saleExtras.write({ discountOn: { m: 200 } }, saleExtrasUid('offer')),
  ]) {
    press.upsertDoc(write)
  }
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  return shop
}

const shop = await marchShop()

test('profit and loss leaves out returned bills, other periods, and charges', () => {
  expect(result(profitAndLoss(shop, period, 30))).toMatchObject({
    bills: 2,
    gross: 1500,
    discounts: 100,
    additions: 50,
    net: 1450,
    cost: 910,
    profit: 490,
    udhaar: 550,
    returned: 500,
    byCategory: [
      { category: 'Kiraya', amount: 500 },
      { category: 'Chai', amount: 50 },
    ],
    netProfit: -30,
  })
})

test('what comes back counts on its day, and the month that sold it stays as it was', () => {
  const sold = { bills: 1, net: 700, cost: 420, profit: 280, returned: 0 }
  const cameBack = { bills: 0, net: -700, cost: -420, profit: -280, returned: 700 }
  expect(result(profitAndLoss(shop, days(21, 31)))).toMatchObject(sold)
  expect(result(profitAndLoss(shop, days(32, 40)))).toMatchObject(cameBack)
  const rows = (range: typeof period) => result(storeReport(shop, 'salesman', range)).sections[0].rows[0]?.slice(0, 3)
  expect([rows(days(21, 31)), rows(days(32, 40))]).toEqual([
    ['(koi nahi)', 1, 700],
    ['(koi nahi)', 0, -700],
  ])
  expect(result(soldProducts(shop, days(32, 40)))).toMatchObject([{ quantity: -7, revenue: -700, profit: -280 }])
})

test('what comes back in two steps has come back once', async () => {
  const { do: press, store, source } = testShop()
  const egg = press.saveProductEntry({ product: { name: 'Egg', salePrice: 1, stockQuantity: 300 } })
  press.checkout(testBill('1', [[egg, 100]]))
  const terms = { newLines: [], onKhata: false, paidNow: 0, refundMode: 'cash' } as const
  press.completeExchange({ uid: '2', oldSaleId: 1, returned: { 1: 40 }, ...terms })
  press.completeExchange({ uid: '3', oldSaleId: 2, returned: { 2: 60 }, ...terms })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  expect(result(profitAndLoss(shop, { start: 0, end: source.time }))).toMatchObject({ returned: 100, net: 0 })
})

test('the best seller depends on the measure', () => {
  const kurta = { name: 'Kurta M', quantity: 2, revenue: 900, profit: 100 }
  const gone = { name: 'gone', quantity: 3, revenue: 600, profit: 390 }
  const sold = result(soldProducts(shop, period))
  expect(rankBy('revenue', sold)).toEqual([kurta, gone])
  expect(rankBy('profit', sold)).toEqual([gone, kurta])
})

test('an offer takes its discount off its own goods', () => {
  const profits = result(soldProducts(shop, days(50, 50))).map(({ name, profit }) => [name, profit])
  expect(profits).toEqual([
    ['Kurta M', -80],
    ['gone', 300],
  ])
})

test.each([
  [
    'supplier',
    [
      ['Noor', 2, 900, 450, 450],
      ['Purana', 0, 0, 0, 70],
    ],
    ['Kul', 2, 900, 450, 520],
  ],
  [
    'salesman',
    [
      ['Imran', 1, 900, 370, 2.5, 22.5],
      ['(koi nahi)', 1, 550, 120, '-', 0],
    ],
    ['Kul', 2, 1450, 490, '', 22.5],
  ],
  [
    'category',
    [
      ['Kurta', 2, 910, 100],
      ['Purane / deleted', 3, 540, 390],
    ],
    ['Kul', 5, 1450, 490],
  ],
] as const)('the %s report', (kind, rows, total) => {
  expect(result(storeReport(shop, kind, period)).sections).toMatchObject([{ rows, total }])
})

test('the purchase report takes returns off, and lists no deleted bill', () => {
  const [{ rows, total }] = result(storeReport(shop, 'purchase', period)).sections
  expect(rows.map((row) => [row[1], row[4]])).toEqual([
    ['Cash', 80],
    ['Noor', -100],
    ['Noor', 1000],
  ])
  expect(total).toEqual(['Kul', '', '', '', 980, 230])
})

test('udhaar is as old as the oldest bill that is still open', () => {
  expect(udhaarAges(shop, now)).toMatchObject([{ customer: { name: 'Ali' }, days: 5, lastPaymentAt: march(3) }])
})

test('who keeps paying but never all owes his last bill, since its goods were sold', async () => {
  const { do: press, store, source } = testShop()
  const egg = press.saveProductEntry({ product: { name: 'Egg', salePrice: 1, stockQuantity: 300 } })
  for (const uid of ['1', '2', '3']) {
    source.time += 10 * 86_400_000
    press.checkout(testBill(uid, [[egg, 100]], { customer: 'Ali', paymentMethod: 'Udhaar' }))
    if (uid !== '1') press.receiveCustomerPayment({ uid, customerId: 1, amount: 100, note: '' })
  }
  source.time += 5 * 86_400_000
  const back = {
    oldSaleId: 3,
    returned: { 3: 40 },
    newLines: [],
    onKhata: true,
    paidNow: 0,
    refundMode: 'cash',
  } as const
  press.completeExchange({ uid: '4', ...back })
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  expect(udhaarAges(shop, source.time)).toMatchObject([{ customer: { balanceToGet: 60 }, days: 5 }])
})

test('the paisas that a customer left of his last bill do not make the next one old', async () => {
  const { do: press, store, source } = testShop()
  const rice = press.saveProductEntry({ product: { name: 'Rice', salePrice: 100.4, stockQuantity: 9 } })
  for (const uid of ['1', '2']) {
    press.checkout(testBill(uid, [[rice, 1]], { customer: 'Ali', paymentMethod: 'Udhaar' }))
    if (uid === '1') press.receiveCustomerPayment({ uid, customerId: 1, amount: 100, note: '' })
    source.time += 20 * 86_400_000
  }
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  expect(udhaarAges(shop, source.time)).toMatchObject([{ customer: { balanceToGet: 100.8 }, days: 20 }])
})

test('a balance that was typed is as old as its customer', async () => {
  const { do: press, store, source } = testShop()
  press.addCustomer({ name: 'Purana Khata', balanceToGet: 300 })
  source.time += 3 * 86_400_000
  const shop = new ShopController(localLink(store), {} as Ports)
  await shop.readLists().all
  expect(udhaarAges(shop, source.time)).toMatchObject([{ days: 3 }])
})

test('garments: discounts spread over the lines, a deleted size keeps its sales, and stock below zero is none', () => {
  const { groups, slow, reorder, ...totals } = result(computeStockAnalytics(shop, days(1, 10), 30, now + 3_600_000))
  expect(totals).toEqual({ sold: 4, sale: 900, profit: 370 })
  expect([...groups.color.values()]).toMatchObject([
    { sold: 1, sale: 360, stock: 4, stockValue: 400, lastSaleAt: march(1, 0) },
    { label: 'Black', sold: 0, stock: 3 },
    { label: 'Red', sold: 3, sale: 540, stock: 0 },
  ])
  expect([groups.size.size, groups.brand.size, groups.season.size]).toEqual([4, 1, 0])
  expect(slow.map(({ product, days }) => [product.name, days])).toEqual([
    ['Shawl', 70],
    ['Kurta L', 31],
  ])
  expect(reorder).toMatchObject([{ product: { name: 'Kurta M' }, soldIn30Days: 2 }])
})

test.each([
  ['one day', days(7, 7), [march(7, 23), march(7, 2), march(7, 0)], 8, ['00h', 20], ['21h', 10]],
  ['a week that begins with its first bill', days(1, 7), [march(6), march(4, 0)], 4, ['04/03', 10], ['07/03', 0]],
  ['90 days', days(-58, 31), [march(31), march(1, 0), march(0, 23)], 31, ['1', 10], ['31', 10]],
])('the chart of %s', (_, range, times, count, first, last) => {
  const bills = times.map((timestamp) => ({ timestamp, grandTotal: 10 }) as Sale)
  const returned = { ...bills[0], isReturned: true }
  const bars = salesBars([returned, ...bills], range).map(({ label, values }) => [label, values[0]])
  expect([bars.length, bars[0], bars.at(-1)]).toEqual([count, first, last])
})

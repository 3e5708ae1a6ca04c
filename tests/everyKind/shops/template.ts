/*
 * Makes sample shops for the kinds whose books come from booksStore. One function builds the shop
 * of a trade kind from its record families and a demo loader, while the pharmacy has its own
 * object because medicines are bought and sold through pharmacyCalls. Both put the regular
 * customer under the same key and a sample article with a large stock into the books, and the
 * later steps reach them by those keys. What is missing from the stock and what the customer owes
 * then give the number of sales.
 */
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { pharmacy, pharmacyCalls } from '#editions/pharmacy/kind.ts'
import { medicineStock } from '#editions/pharmacy/stock/stock.ts'
import type { BooksKind, TradeKind } from '#editions/shopTemplate/BooksKind.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import { customerBalance } from '#editions/shopTemplate/parties/balances.ts'
import { totalQty } from '#editions/shopTemplate/stock/stock.ts'
import { firstStock, regular, type SampleShop, uidsOf } from './SampleShop.ts'

// The kinds on the shop template. Each bill has two pieces at 100.

const cust = 'cust_regular'

/**
 * Demo bills of other customers are left out, so only bills under the regular's key count as
 * sales.
 */
const billsOfRegular = (shop: ShopController, kind: BooksKind) =>
  uidsOf(booksStore(shop, kind).bills.rows.filter((bill) => bill.cust === cust))

/**
 * The returned methods share the item key worked out here, so fill, sell and traces speak of the
 * same article in whichever kind is passed in.
 */
export function tradeShop(kind: TradeKind, addDemoData: (shop: ShopController) => Promise<unknown>): SampleShop {
  const item = kind.families.items.keyOf('sample')
  return {
    async fill(shop) {
      accepted(await addDemoData(shop))
      const { db } = booksStore(shop, kind)
      accepted(await db.addCustomer(cust, { name: regular }))
      accepted(await db.addItem(item, { name: 'Nut Bolt', base: 'pc', cost: 80, retail: 100, openD: firstStock }))
    },
    async sell(shop, key) {
      const lines = [{ item, name: 'Nut Bolt', unit: 'pc', f: 1, qty: 2, price: 100, cost: 80 }]
      const bill = { cust, lines, method: 'udhaar', paid: 0, date: Date.now() }
      return accepted(await booksStore(shop, kind).db.saveBill(kind.families.bills.keyOf(key), bill))
    },
    // The steps build on each other: the item, its bill, then the return that names this bill. Of
    // 10 pieces 2.5 are sold and 0.5 come back, which leaves 8, so the count of 7.75 differs from
    // the books by 0.25.
    async trade(shop, key) {
      const { db } = booksStore(shop, kind)
      const { items, bills, payments, returns, stockMoves } = kind.families
      const goods = { item: items.keyOf(key), name: key, unit: 'pc' }
      accepted(await db.addItem(goods.item, { name: key, base: 'pc', cost: 21.75, retail: 33.33, openD: 10 }))
      const lines = [{ ...goods, f: 1, qty: 2.5, price: 33.33, cost: 21.75 }]
      accepted(await db.saveBill(bills.keyOf(key), { cust, lines, method: 'udhaar', paid: 0.5, date: Date.now() }))
      accepted(await db.addPayment(payments.keyOf(key), { kind: 'cust', party: cust, amount: 12.34 }))
      const back = {
        bill: bills.keyOf(key),
        party: cust,
        refund: 'khata',
        lines: [{ ...goods, f: 1, qty: 0.5, rate: 33.33 }],
      }
      accepted(await db.addReturn(returns.keyOf(key), back))
      accepted(await db.countStock(stockMoves.keyOf(key), { item: goods.item, qty: 7.75 }))
    },
    sales: (shop) => billsOfRegular(shop, kind),
    // Three sales take 6 pieces and leave a debt of 600; 6 / 2 and 600 / 200 both give 3.
    traces(shop) {
      const books = booksStore(shop, kind)
      return { stock: (firstStock - totalQty(books, item)) / 2, khata: customerBalance(books, cust) / 200 }
    },
  }
}

const { medicines, purchases, suppliers, bills, payments, returns } = pharmacy.families
const [med, dist] = [medicines.keyOf('sample'), suppliers.keyOf('sample')]

/**
 * The medicine is added without stock, and the purchase brings it in, so it has to follow the
 * medicine and the supplier it refers to. Pack sizes and factor are 1, so two dabba sold are two
 * pieces of stock, as traces expects.
 */
export const pharmacyShop: SampleShop = {
  async fill(shop) {
    const books = booksStore(shop, pharmacy)
    const calls = pharmacyCalls(books)
    accepted(await calls.fillDemoShop())
    accepted(await books.db.addCustomer(cust, { name: regular }))
    accepted(await books.db.addSupplier(dist, { name: 'Noor Pharma' }))
    accepted(await calls.addMedicine(med, { name: 'Sukoonil', rate: 100, perPatta: 1, perDabba: 1 }))
    const batch = { med, name: 'Sukoonil', batch: 'S1', exp: 209_912, unit: 'dabba', factor: 1, qty: firstStock }
    const lines = [{ ...batch, bonus: 0, tpUnit: 80, disc: 0, rate: 100 }]
    accepted(await calls.addPurchase(purchases.keyOf('sample'), { dist, lines, date: Date.now() }))
  },
  // The line carries no price; the 200 a bill that traces divides by rests on the rate of 100 set
  // in fill.
  async sell(shop, key) {
    const sale = { cust, method: 'udhaar', lines: [{ med, unit: 'dabba', qty: 2 }] }
    return accepted(await pharmacyCalls(booksStore(shop, pharmacy)).sellMedicines(bills.keyOf(key), sale))
  },
  // The opening batch comes with the medicine, so no purchase is needed. Three at 33.33 are 99.99,
  // and 1.5 percent off leaves about 98.49. The return lists one quantity for the bill's single
  // line.
  async trade(shop, key) {
    const books = booksStore(shop, pharmacy)
    const calls = pharmacyCalls(books)
    const item = medicines.keyOf(key)
    accepted(
      await calls.addMedicine(item, { name: key, rate: 33.33, tp: 21.75 }, { batch: 'T1', exp: 209_912, qty: 10 }),
    )
    const lines = [{ med: item, unit: 'base', qty: 3 }]
    accepted(await calls.sellMedicines(bills.keyOf(key), { cust, method: 'udhaar', lines, discPct: 1.5 }))
    accepted(await books.db.addPayment(payments.keyOf(key), { kind: 'cust', party: cust, amount: 12.34 }))
    const back = { bill: bills.keyOf(key), quantities: [1], refund: 'khata', reason: '' }
    accepted(await calls.takeBack(returns.keyOf(key), back))
  },
  sales: (shop) => billsOfRegular(shop, pharmacy),
  traces(shop) {
    const books = booksStore(shop, pharmacy)
    return { stock: (firstStock - medicineStock(books, med)) / 2, khata: customerBalance(books, cust) / 200 }
  },
}

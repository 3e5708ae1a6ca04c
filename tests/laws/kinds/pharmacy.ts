import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { billLayout } from '#editions/pharmacy/counter/billLayout.ts'
import { pharmacy, pharmacyCalls } from '#editions/pharmacy/kind.ts'
import { medicineStock } from '#editions/pharmacy/stock/stock.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import type { BooksBillLine } from '#editions/shopTemplate/bills/bill.ts'
import { customerBalance } from '#editions/shopTemplate/parties/balances.ts'
import { usualRefund } from '#editions/shopTemplate/returns/refund.ts'
import { type Counter, NotForThisKind, type Terms } from '../Counter.ts'
import { none, whole } from './read.ts'
import { ali, bilalIn, karimIn, template } from './template.ts'

/** Its discounts are typed in percent. */
const percent = ({ discount = 0 }: Terms, total: number) => (discount / total) * 100

export function pharmacyShop(shop: ShopController): Counter {
  const books = booksStore(shop, pharmacy)
  const calls = pharmacyCalls(books)
  const { bills, medicines, purchases, returns, stockMoves } = pharmacy.families
  const shared = template(books, billLayout)
  const [med, dearer] = ['sukoonil', 'zincol'].map(medicines.keyOf)
  const batch = { batch: 'A', exp: 209_912 }
  type Sale = Parameters<typeof calls.sellMedicines>[1]
  const sell = async (sale: Partial<Sale> & Pick<Sale, 'lines'>) =>
    accepted(await calls.sellMedicines(bills.newId(), { cust: ali, method: 'udhaar', ...sale }))
  async function takeBack(bill: string, quantityOf: (line: BooksBillLine) => number): Promise<string> {
    const sold = books.bills.get(bill)!
    const quantities = sold.lines.map(quantityOf)
    const terms = { bill, quantities, refund: usualRefund(books, sold), reason: 'wapsi' }
    accepted(await calls.takeBack(returns.newId(), terms))
    return bill
  }
  async function buy(
    pack: { unit: string; factor: number; tpUnit: number; rate?: number; batch?: string },
    qty: number,
    paid: number,
  ) {
    const line = { med, name: 'Sukoonil', ...batch, rate: 1_000, ...pack, qty, bonus: 0, disc: 0 }
    const purchase = { dist: karimIn(pharmacy), lines: [line], paid, date: Date.now() }
    return accepted(await calls.addPurchase(purchases.newId(), purchase)).uid
  }
  const correct = async (mode: 'set' | 'sub', qty: number, reason: string) =>
    accepted(await calls.correctStock(stockMoves.newId(), { med, ...batch, qty, mode, reason }))
  return {
    ...shared,
    async open() {
      await shared.people()
      const medicine = { name: 'Sukoonil', perPatta: 1, perDabba: 10, rate: 1_000, tp: 600 }
      accepted(await calls.addMedicine(med, medicine, { ...batch, qty: 100 }))
      accepted(await calls.addMedicine(dearer, { name: 'Zincol', rate: 1_500, tp: 900 }, { ...batch, qty: 100 }))
    },
    figures: (day) => ({ ...shared.figures(day), stock: medicineStock(books, med) }),
    async sell(qty, way, terms = {}) {
      whole(qty)
      none(terms, 'price', 'paid')
      const method = { cash: 'cash', bank: 'online', udhaar: 'udhaar' }[way]
      return sell({
        method,
        discPct: percent(terms, qty * 1_000),
        lines: [{ med, unit: 'goli', qty }],
      })
    },
    sellBoth(terms) {
      const lines = [
        { med, unit: 'goli', qty: 3 },
        { med: dearer, unit: 'goli', qty: 1 },
      ]
      return sell({ method: 'cash', discPct: percent(terms, 4_500), lines })
    },
    sellBox(loose) {
      const lines = [
        { med, unit: 'dabba', qty: 1 },
        { med, unit: 'goli', qty: loose },
      ]
      return sell({ lines })
    },
    async sellToBilal(qty) {
      const cust = await bilalIn(books)
      await sell({ cust, lines: [{ med, unit: 'goli', qty }] })
      return customerBalance(books, cust)
    },
    takeBack: (bill) => takeBack(bill, ({ qty }) => qty),
    takeBackPart: (bill, pieces, wanted = 'usual') =>
      takeBack(bill, ({ item }) => (item === (wanted === 'usual' ? med : dearer) ? pieces : 0)),
    async deleteReturn(bill) {
      for (const { uid } of books.returns.rows.filter((one) => one.bill === bill))
        accepted(await books.db.deleteReturn(uid))
    },
    buy: (qty, paid) => buy({ unit: 'goli', factor: 1, tpUnit: 600 }, qty, paid),
    buyBox: () => buy({ unit: 'dabba', factor: 10, tpUnit: 6_000 }, 1, 0),
    buyAt: (tpUnit, rate) => buy({ unit: 'goli', factor: 1, tpUnit, rate }, 10, 0),
    async correctGoods(uid) {
      const seen = books.purchases.get(uid)!
      const lines = seen.lines.map((line) => ({ ...line, med: dearer, name: 'Zincol', tpUnit: 900, rate: 1_500 }))
      accepted(await calls.changePurchase(uid, { lines }, '', seen))
    },
    async sendBack(base, cash) {
      if (cash > 0) throw new NotForThisKind('no cash for a claim')
      const claim = { party: karimIn(pharmacy), reason: 'damage', note: '', lines: [{ med, batch: 'A', base }] }
      accepted(await calls.addClaim(returns.newId(), claim))
    },
    async correctPurchase(uid, tpUnit) {
      const seen = books.purchases.get(uid)!
      const lines = seen.lines.map((line) => ({ ...line, tpUnit }))
      accepted(await calls.changePurchase(uid, { lines }, '', seen))
    },
    async correctPieces(uid, qty) {
      const seen = books.purchases.get(uid)!
      accepted(await calls.changePurchase(uid, { lines: seen.lines.map((line) => ({ ...line, qty })) }, '', seen))
    },
    count: (qty) => correct('set', qty, 'theek'),
    throwAway: (qty) => correct('sub', qty, 'damage'),
    throwExpired: async () => accepted(await calls.makeExpiryReturns([{ med, batch: 'A' }])),
    setPrice: async (rate) => accepted(await calls.changeMedicine(med, { rate })),
  }
}

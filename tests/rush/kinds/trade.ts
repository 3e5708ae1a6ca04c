import { accepted } from '#core/database/refusal.ts'
import type { TradeKind } from '#editions/shopTemplate/BooksKind.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import type { Crew, Person, RushKind } from '../Crew.ts'
import { editInForm } from '../editInForm.ts'

const itemCount = 100
const customerCount = 40

/** Auto parts and hardware: bills, quotations that two people write, deliveries, khata. */
export function trade(kind: TradeKind): RushKind {
  const { items, customers, suppliers, bills, quotations, payments, purchases, deliveries } = kind.families
  const booksOf = ({ shop }: Person) => booksStore(shop, kind)
  const line = (crew: Crew) => {
    const item = items.keyOf(String(crew.random.below(itemCount)))
    return { item, name: item, unit: 'pc', f: 1, qty: 1 + crew.random.below(3), price: 100, cost: 80 }
  }
  const linesFor = (crew: Crew) => Array.from({ length: 1 + crew.random.below(4) }, () => line(crew))
  const customer = (crew: Crew) => customers.keyOf(String(crew.random.below(customerCount)))

  async function sell(crew: Crew, person: Person, quote?: string): Promise<void> {
    const values = { cust: customer(crew), lines: linesFor(crew), method: 'udhaar', paid: 0, date: Date.now(), quote }
    await booksOf(person).db.saveBill(bills.keyOf(crew.newKey()), values)
  }

  const addQuotation = (crew: Crew, person: Person) =>
    booksOf(person).db.addQuotation(quotations.keyOf(crew.newKey()), { cust: customer(crew), lines: linesFor(crew) })

  function buy(crew: Crew, person: Person) {
    const lines = linesFor(crew).map(({ price: _, cost, ...line }) => ({ ...line, rate: cost }))
    const purchase = { sup: suppliers.keyOf('s'), loc: 'vodevu', paid: 0, date: Date.now(), lines } as const
    return booksOf(person).db.addPurchase(purchases.keyOf(crew.newKey()), purchase)
  }

  function pay(crew: Crew, person: Person) {
    const payment = { kind: 'cust', party: customer(crew), amount: 50, method: 'cash' } as const
    return booksOf(person).db.addPayment(payments.keyOf(crew.newKey()), payment)
  }

  const addLine = (crew: Crew, uid: string) => (person: Person) =>
    editInForm(
      crew,
      () => booksOf(person).quotations.get(uid),
      (lines) => [...lines, line(crew)],
      (lines, seen) => booksOf(person).db.changeQuotation(uid, { lines }, seen),
    )

  const correct = (crew: Crew, uid: string) => (person: Person) =>
    editInForm(
      crew,
      () => booksOf(person).purchases.get(uid),
      (lines) => {
        const place = crew.random.below(lines.length)
        return lines.with(place, { ...lines[place], rate: crew.random.below(9_000) / 100 })
      },
      (lines, seen) => booksOf(person).db.changePurchase(uid, { lines }, seen),
    )

  return {
    async fill(shop) {
      const { db } = booksStore(shop, kind)
      accepted(await db.addSupplier(suppliers.keyOf('s'), { name: 'Supplier' }))
      for (let n = 0; n < customerCount; n++)
        accepted(await db.addCustomer(customers.keyOf(String(n)), { name: `Customer ${n}` }))
      for (let n = 0; n < itemCount; n++)
        accepted(await db.addItem(items.keyOf(String(n)), { name: `Item ${n}`, base: 'pc', cost: 80, retail: 100 }))
    },
    work(crew) {
      const { random } = crew
      const openQuotation = (person: Person) =>
        random.pick(
          booksOf(person)
            .quotations.rows.filter(({ bill }) => !bill)
            .slice(0, 10),
        )
      const works: Parameters<Crew['works']>[2] = [
        [60, (person) => sell(crew, person)],
        [4, (person) => sell(crew, person, openQuotation(person)?.uid)],
        [8, (person) => addQuotation(crew, person)],
        [12, (person) => crew.together(person, 0.5, addLine(crew, openQuotation(person)?.uid ?? ''))],
        [4, (person) => buy(crew, person)],
        [
          4,
          (person) => crew.together(person, 0.5, correct(crew, random.pick(booksOf(person).purchases.rows)?.uid ?? '')),
        ],
        [
          4,
          (person) =>
            booksOf(person).db.addDelivery(deliveries.keyOf(crew.newKey()), { cust: customer(crew), items: 'x' }),
        ],
        [4, (person) => pay(crew, person)],
      ]
      crew.allWork([15, 45], works)
    },
    numbers(shop) {
      const books = booksStore(shop, kind)
      const lists = { bills: books.bills, quotations: books.quotations, deliveries: books.deliveries }
      return Object.fromEntries(Object.entries(lists).map(([name, { rows }]) => [name, rows.map(({ no }) => no)]))
    },
  }
}

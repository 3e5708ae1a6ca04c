import { liveDocs, nextNo } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { TradeKind } from './BooksKind.ts'
import { type BooksBill, type BooksBillLine, billNet } from './bills/bill.ts'
import { type NewBill, saveBill } from './bills/billWrites.ts'
import { goodsSummary } from './deliveries/delivery.ts'
import { addDelivery, type DeliveryValues } from './deliveries/deliveryWrites.ts'
import { categoryUnits, type StockItem, unitNamed } from './items/item.ts'
import { addItem } from './items/itemWrites.ts'
import { rateFor } from './items/rates.ts'
import type { BooksSupplier, TradeCustomer } from './parties/party.ts'
import { addCustomer, addPayment, addSupplier } from './parties/partyWrites.ts'
import { addPurchase, type NewPurchase } from './purchases/purchaseWrites.ts'
import { addQuotation } from './quotations/quotationWrites.ts'

/** An item, a quantity and its unit, and further keys of the line. */
type DemoLine = [item: StockItem, qty: number, unit: string, more?: Partial<BooksBillLine>]

type Sale = Omit<NewBill, 'lines' | 'cust'> & { to?: TradeCustomer }

/** Fills an empty shop with an example through the ordinary writes, so that it obeys all their rules. */
export class DemoSeeder<Item extends StockItem> {
  readonly #tx: Tx
  readonly #kind: TradeKind

  constructor(tx: Tx, kind: TradeKind) {
    const { items, bills } = kind.families
    if (nextNo(tx, bills) > 1 || liveDocs(tx, items).length > 0) refuse('Demo data sirf khali dukaan mein banta hai')
    this.#tx = tx
    this.#kind = kind
  }

  /** That hour of an earlier day, or of today but not later than now. */
  date(daysBack: number, hour = 11): number {
    const date = new Date(this.#tx.now)
    date.setDate(date.getDate() - daysBack)
    return Math.min(date.setHours(hour, (7 * (daysBack + hour)) % 60, 0, 0), this.#tx.now)
  }

  item(name: string, cat: string, values: Partial<Item>, age = 100): StockItem {
    const item = { name, cat, ...categoryUnits(this.#kind, cat), ...values, createdAt: this.#tx.now - age * dayLength }
    return addItem(this.#tx, this.#kind, this.#newId('items'), item)
  }

  customer(values: Partial<TradeCustomer>): TradeCustomer {
    const customer = { ...values, createdAt: this.date(100) }
    return addCustomer(this.#tx, this.#kind, this.#newId('customers'), customer) as TradeCustomer
  }

  supplier(values: Partial<BooksSupplier>): string {
    return addSupplier(this.#tx, this.#kind, this.#newId('suppliers'), { ...values, createdAt: this.date(100) }).uid
  }

  purchase(daysBack: number, goods: [StockItem, number, string, rate: number][], values: Partial<NewPurchase>): void {
    const lines = goods.map(([item, qty, unit, rate]) => ({ ...this.#goods(item, qty, unit), rate }))
    addPurchase(this.#tx, this.#kind, this.#newId('purchases'), { ...this.#dated(daysBack, 9), lines, ...values })
  }

  quotation(daysBack: number, goods: DemoLine[], sale: Sale): void {
    const quotation = { ...this.#dated(daysBack, 12), ...this.#sale(goods, sale) }
    addQuotation(this.#tx, this.#kind, this.#newId('quotations'), quotation)
  }

  /** Paid in full unless it is on udhaar. Cash is handed over in hundreds. */
  bill(daysBack: number, hour: number, goods: DemoLine[], { method = 'cash', ...sale }: Sale = {}): BooksBill {
    const bill = { ...this.#dated(daysBack, hour), disc: 0, delivery: 0, ...this.#sale(goods, sale), method }
    const total = billNet(bill)
    const paid = method === 'udhaar' ? (sale.paid ?? 0) : total
    const given = method === 'cash' ? Math.ceil(total / 100) * 100 : 0
    return saveBill(this.#tx, this.#kind, this.#newId('bills'), { ...bill, paid, given, by: 'demo' })
  }

  payment(daysBack: number, kind: 'cust' | 'sup', party: string, amount: number, method = 'cash'): void {
    const payment = { ...this.#dated(daysBack, 17), kind, party, amount, method }
    addPayment(this.#tx, this.#kind, this.#newId('payments'), payment)
  }

  delivery({ uid, date, cust, site, lines, delivery }: BooksBill, values: DeliveryValues): void {
    const ofBill = { bill: uid, date, createdAt: date, cust, site, items: goodsSummary(lines), charge: delivery }
    addDelivery(this.#tx, this.#kind, this.#newId('deliveries'), { ...ofBill, ...values })
  }

  #newId(family: keyof TradeKind['families']): string {
    return this.#kind.families[family].newId()
  }

  #dated(daysBack: number, hour: number) {
    const date = this.date(daysBack, hour)
    return { date, createdAt: date }
  }

  #goods(item: StockItem, qty: number, unit: string) {
    return { item: item.uid, name: this.#kind.lineName(item), unit, f: unitNamed(item, unit).f, qty }
  }

  #sale(goods: DemoLine[], { to, ...values }: Sale) {
    const rate = to?.kind ?? 'retail'
    const lines = goods.map(([item, qty, unit, more]) => ({
      ...this.#goods(item, qty, unit),
      price: rateFor(this.#kind, item, unit, rate),
      cost: item.cost,
      pno: this.#kind.itemNumbers(item)[0],
      ...more,
    }))
    return { ...values, cust: to?.uid ?? '', rate, lines }
  }
}

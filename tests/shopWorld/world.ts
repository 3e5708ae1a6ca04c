import { isRefused } from '../../core/database/refusal.ts'
import { testShop } from '../../core/database/testShop.ts'
import type { DocFamily } from '../../core/records/docFamily.ts'
import { type Customer, customers, type Supplier, suppliers } from '../../core/records/party.ts'
import { type Product, products } from '../../core/records/product.ts'
import type { RecordTable } from '../../core/records/recordTable.ts'
import { type Sale, sales } from '../../core/records/sale.ts'

/** Numbers that decide what a step does; a step takes them modulo what it chooses from. */
export type Choices = readonly number[]

/** One thing that a shopkeeper does. It changes `drawer` by the cash that changes hands. */
export type Step = (world: World, choices: Choices) => void

export type World = ReturnType<typeof openWorld>

const hour = 3_600_000

/** A shop on a real database, with the cash drawer that its keeper sees. */
export function openWorld() {
  const shop = testShop()
  const all = <R extends { id: number }>(table: RecordTable<R>): R[] =>
    shop.tx((tx) => tx.query(`SELECT * FROM ${table.name} ORDER BY id`).map(table.read))
  for (let place = 1; place <= 4; place++) {
    shop.do.addProduct({
      name: `Item ${place}`,
      purchasePrice: 33.33 * place,
      salePrice: 50 * place,
      stockQuantity: 40,
    })
  }
  for (const name of ['Ali', 'Sana']) shop.do.addCustomer({ name })
  shop.do.addSupplier({ name: 'Karim Traders' })
  let keys = 0
  return {
    shop,
    drawer: 0,
    /** what the drawer held at the end of each day, by the day's first moment */
    evenings: new Map<number, number>(),
    products: (): Product[] => all(products),
    customers: (): Customer[] => all(customers),
    suppliers: (): Supplier[] => all(suppliers),
    sales: (): Sale[] => all(sales),
    all,
    docs: <V>(family: DocFamily<V>) =>
      shop.tx((tx) => tx.listDocs(family.collection, family.prefix).filter(family.has).map(family.read)),
    newKey: () => `key${++keys}`,
    /** lets some hours pass */
    wait(hours: number) {
      this.evenings.set(dayStart(shop.source.time), this.drawer)
      shop.source.time += hours * hour + 1
    },
  }
}

export const dayStart = (at: number): number => new Date(at).setHours(0, 0, 0, 0)

export const pick = <T>(list: readonly T[], choice: number): T => list[choice % list.length]

/** An operation's result; nothing when it was refused, which must have changed nothing. */
export const done = <T>(answer: T): Exclude<T, { refused: string }> | undefined =>
  isRefused(answer) ? undefined : (answer as Exclude<T, { refused: string }>)

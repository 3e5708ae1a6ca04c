import { type DocFamily, isLive } from '#core/database/documents/docFamily.ts'
import type { RecordTable } from '#core/database/recordTable.ts'
import { isRefused } from '#core/database/refusal.ts'
import { type TestShop, testShop } from '#core/database/testShop.ts'
import { customers, suppliers } from '#core/khata/party.ts'
import { products } from '#core/products/product.ts'
import { sales } from '#core/sales/sale.ts'
import { mobileData } from '#editions/mobile/data.ts'

/** Numbers that decide what a step does; a step takes them modulo what it chooses from. */
export type Choices = readonly number[]

/**
 * One thing that a shopkeeper does. A step looks at the shop, as a screen does, and gives back the press of its button:
 * pressed twice it must count once. A step that does all by itself also keeps `drawer`.
 */
// biome-ignore lint/suspicious/noConfusingVoidType: most steps give nothing back
export type Step = (world: World, choices: Choices) => (() => unknown) | undefined | void

export type World = ReturnType<typeof worldOf>

const hour = 3_600_000

export const phoneModels = ['Nova 5', 'Nova 6']

/** What a step looks at and changes. */
export function worldOf(shop: Pick<TestShop<typeof mobileData>, 'do' | 'tx'>, newKey: () => string) {
  const all = <R extends { id: number }>(table: RecordTable<R>): R[] =>
    shop.tx((tx) => tx.query(`SELECT * FROM ${table.name} ORDER BY id`).map(table.read))
  return {
    shop,
    newKey,
    /** the cash that the shopkeeper has */
    drawer: 0,
    products: () => all(products),
    /** what is sold by the piece or by weight, and not by its own number */
    goods: () => all(products).filter(({ name }) => !phoneModels.includes(name)),
    customers: () => all(customers),
    suppliers: () => all(suppliers),
    sales: () => all(sales),
    all,
    docs: <V>(family: DocFamily<V>) =>
      shop.tx((tx) => {
        const docs = tx.listDocs(family.collection, family.prefix)
        return docs.filter((doc) => family.has(doc) && isLive(doc)).map(family.read)
      }),
  }
}

/** A small shop on a real database. */
export function openWorld() {
  const shop = testShop(mobileData)
  for (let place = 1; place <= 4; place++) {
    const prices = { purchasePrice: 33.33 * place, salePrice: 50 * place }
    shop.do.saveProductEntry({ product: { name: `Item ${place}`, ...prices, stockQuantity: 40 } })
  }
  for (const name of ['Ali', 'Sana', 'Umar']) shop.do.addCustomer({ name })
  for (const name of ['Karim Traders', 'Noor']) shop.do.addSupplier({ name })
  let keys = 0
  const world = worldOf(shop, () => `k${++keys}k`)
  const today = () => new Date(shop.source.time).setHours(0, 0, 0, 0)
  /** what the drawer held at the end of each day, by the day's first moment */
  const evenings = new Map<number, number>()
  return {
    world,
    shop,
    evenings: () => new Map(evenings).set(today(), world.drawer),
    wait(hours: number) {
      evenings.set(today(), world.drawer)
      shop.source.time += hours * hour + 1
    },
    close: () => shop.store.close(),
  }
}

export const pick = <T>(list: readonly T[], choice: number): T => list[choice % list.length]

/** An operation's result; nothing when it was refused, which must have changed nothing. */
export const done = <T>(answer: T): Exclude<T, { refused: string }> | undefined =>
  isRefused(answer) ? undefined : (answer as Exclude<T, { refused: string }>)

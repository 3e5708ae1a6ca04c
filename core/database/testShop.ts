import { operations as shopOperations } from '../operations.ts'
import type { Calls } from './DatabaseLink.ts'
import { nodeFiles } from './files/nodeFiles.ts'
import { type Operations, ShopStore } from './ShopStore.ts'
import type { Source, Tx } from './Tx.ts'

/** Time that a test moves itself, and keys that come out the same in every run. */
export function testSource(start = Date.UTC(2026, 0, 15, 6)): Source & { time: number } {
  let keys = 0
  return {
    time: start,
    now() {
      return this.time
    },
    newUid: () => (++keys).toString(16).padStart(20, '0'),
  }
}

type Answers<C> = { [K in keyof C]: C[K] extends (...args: infer A) => Promise<infer R> ? (...args: A) => R : never }

/** A shop on a real database in memory, for tests: `shop.do.addSale(…)` runs an operation and gives its answer. */
export function testShop<O extends Operations = typeof shopOperations>(operations = shopOperations as unknown as O) {
  const source = testSource()
  const read: Operations = { inTransaction: (tx, body: (tx: Tx) => unknown) => body(tx) }
  const store = new ShopStore(nodeFiles(), { ...operations, ...read }, source)
  return {
    store,
    source,
    do: new Proxy({} as Answers<Calls<O>>, {
      get:
        (_operations, name) =>
        (...args: unknown[]) =>
          store.run(String(name), args).result,
    }),
    /** anything else that a test wants to read or write */
    tx: <T>(body: (tx: Tx) => T): T => store.run('inTransaction', [body]).result as T,
  }
}

export type TestShop = ReturnType<typeof testShop<typeof shopOperations>>

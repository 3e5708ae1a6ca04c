import { coreData } from '../data.ts'
import { nodeFiles } from './files/nodeFiles.ts'
import { type Data, type OperationsOf, operationTable, qualifiedName } from './operations.ts'
import { ShopStore } from './ShopStore.ts'
import type { Source } from './source.ts'
import type { Tx } from './Tx.ts'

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

/** Lets a test run any function in a transaction. */
export const testData: Data = {
  name: '',
  operations: [{ writes: { inTransaction: (tx, body: (tx: Tx) => unknown) => body(tx) } }],
}

type Direct<O> = { [K in keyof O]: O[K] extends (tx: Tx, ...args: infer A) => infer R ? (...args: A) => R : never }
type DirectCalls<D extends Data> = Direct<
  OperationsOf<D, 'writes'> & OperationsOf<D, 'reads'> & OperationsOf<D, 'internal'>
>

/** The operations of the core and of an edition; where both have a name, the edition's. */
type TestCalls<D extends Data> = Omit<DirectCalls<typeof coreData>, keyof DirectCalls<D>> & DirectCalls<D>

export function testCalls<D extends Data>(
  edition: D | undefined,
  run: (operation: string, args: unknown[]) => unknown,
): TestCalls<D> {
  const ofEdition = operationTable(edition ? [edition] : [])
  const call = (name: string) => {
    const qualified = qualifiedName(edition?.name ?? '', name)
    return (...args: unknown[]) => run(ofEdition.has(qualified) ? qualified : name, args)
  }
  return new Proxy({}, { get: (_calls, name) => call(String(name)) }) as TestCalls<D>
}

/**
 * A shop on a real database in memory, for tests: `testShop()` for the core, `testShop(mobileData)` with an edition.
 * `shop.do.checkout(…)` runs an operation and gives its answer. It is typed as the operation's own result, so that a
 * test need not rule out a refusal at every step; a refusal still comes as `{ refused }`.
 */
export function testShop<D extends Data = typeof coreData>(edition?: D) {
  const source = testSource()
  const store = new ShopStore(nodeFiles(), [coreData, testData, ...(edition ? [edition] : [])], source)
  return {
    store,
    source,
    do: testCalls(edition, (name, args) => store.run(name, args).result),
    /** anything else that a test wants to read or write */
    tx: <T>(body: (tx: Tx) => T): T => store.run('inTransaction', [body]).result as T,
  }
}

export type TestShop<D extends Data = typeof coreData> = ReturnType<typeof testShop<D>>

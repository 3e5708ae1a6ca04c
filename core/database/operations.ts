import type { Sale } from '../sales/sale.ts'
import type { DocFamily } from './documents/docFamily.ts'
import type { Refused } from './refusal.ts'
import type { Tx } from './Tx.ts'

/** A plain function over a transaction. It runs in the database worker and waits for nothing. */
// biome-ignore lint/suspicious/noExplicitAny: an operation takes whatever its callers hand it
export type Operation = (tx: Tx, ...args: any[]) => unknown
type Operations = Record<string, Operation>

/** The operations of one subject, under the names by which the page calls them. */
interface OperationList {
  /** what a press of the user stores; each may be refused, and its type on the page says so */
  writes?: Operations
  /** questions that change nothing */
  reads?: Operations
  /** the program's own bookkeeping, such as sync and preferences: never refused */
  internal?: Operations
}

/** What the database worker gets from the core or from an edition. */
export interface Data {
  /** goes before the names of its operations, so that two editions can each have a `saveBill`; empty for the core */
  name: string
  operations: readonly OperationList[]
  /** every family of documents that it reads or writes */
  families?: readonly DocFamily[]
  /** keep those of its documents true that rest on a bill */
  afterReturn?: readonly AfterReturn[]
  /** mend what two devices have written at the same time; they run at the end of every complete pull */
  afterPull?: readonly ((tx: Tx) => void)[]
}

/** Runs in the transaction that takes a bill back. An exchange gives the bill that takes its place. */
export type AfterReturn = (tx: Tx, returned: Sale, replacement?: Sale) => void

/** Keeps the exact types of the name and the operations, from which the page's calls get theirs. */
export const defineData = <const D extends Data>(data: D): D => data

export const qualifiedName = (dataName: string, operation: string): string =>
  dataName ? `${dataName}.${operation}` : operation

export type OperationTable = ReadonlyMap<string, { run: Operation; mayRefuse: boolean }>

/** All operations by their qualified names. Throws when two have the same name. */
export function operationTable(allData: readonly Data[]): OperationTable {
  const table = new Map<string, { run: Operation; mayRefuse: boolean }>()
  for (const data of allData) {
    for (const group of ['writes', 'reads', 'internal'] as const) {
      for (const [key, run] of data.operations.flatMap((list) => Object.entries(list[group] ?? {}))) {
        const name = qualifiedName(data.name, key)
        if (table.has(name)) throw new Error(`Two operations are named ${name}.`)
        table.set(name, { run, mayRefuse: group === 'writes' })
      }
    }
  }
  return table
}

/** Operations as the page calls them: without the transaction, answering their result or one of `Other`. */
export type Calls<O, Other = never> = {
  readonly [K in keyof O]: O[K] extends (tx: Tx, ...args: infer A) => infer R
    ? (...args: A) => Promise<R | Other>
    : never
}

/** One group of all the lists as one object type. */
type Merged<Lists, Group extends keyof OperationList> = Lists extends readonly [infer First, ...infer Rest]
  ? (First extends Record<Group, infer O> ? O : unknown) & Merged<Rest, Group>
  : unknown

export type OperationsOf<D extends Data, Group extends keyof OperationList> = Merged<D['operations'], Group>

/** What the page can call of the core or of an edition. */
export type CallsOf<D extends Data> = Calls<OperationsOf<D, 'writes'>, Refused> &
  Calls<OperationsOf<D, 'reads'> & OperationsOf<D, 'internal'>>

export function callsOver<D extends Data>(
  dataName: D['name'],
  run: (operation: string, args: readonly unknown[]) => Promise<unknown>,
): CallsOf<D> {
  const call =
    (name: string) =>
    (...args: unknown[]) =>
      run(qualifiedName(dataName, name), args)
  return new Proxy({}, { get: (_calls, name) => call(String(name)) }) as CallsOf<D>
}

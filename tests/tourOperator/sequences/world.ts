import type { Doc, DocFamily, StoredDoc } from '#core/database/documents/docFamily.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { isRefused } from '#core/database/refusal.ts'
import { type TestAgency, testAgency } from '#editions/tourOperator/testAgency.ts'

/** An agency in which anything may happen. */
export interface World {
  agency: TestAgency
  do: TestAgency['do']
  /** parties deleted from the clients list, which leaves their opening balance in the books */
  keptOpenings: Set<string>
  backup?: { docs: StoredDoc[]; at: number }
  /** as on a new computer */
  startEmpty(): void
}

/** What the user decides in one step. Each question takes the next of the step's random numbers. */
export interface Choices {
  below(limit: number): number
  oneOf<T>(...options: T[]): T
  /** rupees, now and then with paisas, and now and then 0 */
  amount(most?: number): number
  date(): string
  record<V>(family: DocFamily<V>): Doc<V> | undefined
  /** empty when there is none */
  id(family: DocFamily): string
  /** empty in one case of four */
  idOrNone(family: DocFamily): string
  /** an existing record in half of the cases, unless the step wants a new one */
  target(family: DocFamily): string | { newId: string }
  key(): string
}

/** Decides what to do and gives the press that does it, which may come twice. */
export type Step = (world: World, choose: Choices) => () => unknown

const deletionMarks = "'$.deleted', '$.deletedAt', '$.deleted_at', '$.deleted_by', '$.updatedAt'"

/** Fails the operation that changes a ledger line in any way but by marking it as deleted. */
const linesNeverChange = `CREATE TEMP TRIGGER lines_never_change BEFORE UPDATE ON docs
  WHEN substr(old.uid, 1, 4) = 'led_' AND (json_extract(old.data, '$.deleted')
    OR json_remove(old.data, ${deletionMarks}) <> json_remove(new.data, ${deletionMarks}))
  BEGIN SELECT RAISE(ABORT, 'A ledger line was changed.'); END`

/** The names of the operations that were called, and of those that were not refused every time. */
export type Coverage = Record<'tried' | 'accepted', Set<string>>

export function openWorld({ tried, accepted }: Coverage): World {
  const open = () => {
    const agency = testAgency()
    agency.tx((tx) => tx.query(linesNeverChange))
    return agency
  }
  const call =
    (name: string) =>
    (...args: unknown[]) => {
      const answer = (world.agency.do[name as never] as (...args: unknown[]) => unknown)(...args)
      tried.add(name)
      if (!isRefused(answer)) accepted.add(name)
      return answer
    }
  const world: World = {
    agency: open(),
    do: new Proxy({}, { get: (_, name) => call(String(name)) }) as World['do'],
    keptOpenings: new Set<string>(),
    startEmpty() {
      const { source, store } = world.agency
      store.close()
      world.agency = open()
      world.agency.source.time = source.time
    },
  }
  return world
}

export const live = <V>({ agency }: World, family: DocFamily<V>): Doc<V>[] => agency.tx((tx) => liveDocs(tx, family))

export function choicesFrom(world: World, numbers: readonly number[], wantsNew = false): Choices {
  let asked = 0
  const below = (limit: number) => numbers[asked++ % numbers.length] % limit
  const oneOf = <T>(...options: T[]) => options[below(options.length || 1)]
  const record = <V>(family: DocFamily<V>) => oneOf(...live(world, family))
  const id = (family: DocFamily) => record(family)?.uid ?? ''
  const key = () => `${world.agency.source.time}x${asked++}`
  return {
    below,
    oneOf,
    record,
    id,
    key,
    amount: (most = 5000) => Math.round((below(1000) * most) / 1000) * oneOf(1, 1, 1, 1, 1, 1.01, 1.01, 0),
    date: () => oneOf('', '2025-12-30', '2026-01-15', '2026-02-01'),
    idOrNone: (family) => (below(4) === 3 ? '' : id(family)),
    target: (family) => (!wantsNew && below(2) === 1 && id(family)) || { newId: family.keyOf(key()) },
  }
}

import { accepted, type Refused } from '../database/refusal.ts'

/** Progress and cancellation of a bulk change. Slices stored before a cancellation stay stored. */
export interface BulkRun {
  progress?: (done: number, all: number) => void
  signal?: AbortSignal
}

/** Stores many records, `size` to a transaction, so that the counter can sell between two slices. */
export async function inSlices<T>(
  items: readonly T[],
  run: BulkRun,
  change: (slice: T[]) => Promise<void>,
  size = 100,
): Promise<void> {
  for (let done = 0; done < items.length && !run.signal?.aborted; done += size) {
    await change(items.slice(done, done + size))
    run.progress?.(Math.min(done + size, items.length), items.length)
  }
}

/** The same for an operation that answers how many records it stored; gives their sum. */
export async function countInSlices<T>(
  items: readonly T[],
  run: BulkRun,
  change: (slice: T[]) => Promise<number | Refused>,
  size?: number,
): Promise<number> {
  let count = 0
  const store = async (slice: T[]) => {
    count += accepted(await change(slice))
  }
  await inSlices(items, run, store, size)
  return count
}

import { type CommitRequest, maxBatchBytes, maxBatchWrites, maxCommitWrites, type SyncWrite } from '../protocol.ts'

/** Cuts writes into batches that every receiver takes. `first` is the batch's first index and belongs in its key. */
export function* batchWrites(writes: Iterable<SyncWrite>): Generator<{ first: number; writes: SyncWrite[] }> {
  const encoder = new TextEncoder()
  let batch: SyncWrite[] = []
  let bytes = 0
  let first = 0
  for (const write of writes) {
    const size = encoder.encode(JSON.stringify(write)).length
    if (batch.length > 0 && (batch.length === maxBatchWrites || bytes + size > maxBatchBytes)) {
      yield { first, writes: batch }
      first += batch.length
      batch = []
      bytes = 0
    }
    batch.push(write)
    bytes += size
  }
  if (batch.length > 0) yield { first, writes: batch }
}

/**
 * The commits that carry one change: a single one, unless a receiver would refuse it, as it would a bill of 500
 * different products. The parts are cut by count alone, so that each has the same writes whenever it is sent again.
 */
export function commitsOfChange(opKey: string, writes: SyncWrite[]): CommitRequest[] {
  if (writes.length <= maxCommitWrites) return [{ opKey, writes }]
  return Array.from({ length: Math.ceil(writes.length / maxBatchWrites) }, (_, part) => ({
    opKey: `${opKey}:${part}`,
    writes: writes.slice(part * maxBatchWrites, (part + 1) * maxBatchWrites),
  }))
}

import type { DataMap } from '../field.ts'
import type { Tx } from '../Tx.ts'
import { isLive, type StoredDoc } from './docFamily.ts'
import { upsertDoc } from './documents.ts'
import { fromThousandths, Postings } from './tallies.ts'

/*
 * Whoever counts a shelf counts what lies there at that moment. What others had moved before, and this device hears of only
 * afterwards, was counted with the rest: so much less, or more, was missing. The internet server does the same for stocks
 * that are no tallies: see `hub/store/stockCounts.ts`.
 */

const minute = 60_000
const day = 86_400_000
/** Nobody is out of touch for longer, and no clock that is so wrong can be believed. */
export const longestAway = 30 * day

type Sum = readonly [book: string, key: string]

/** Notes that a document, with what was missing or too much as its `qty`, has made these sums together what was counted. */
export function noteCount(tx: Tx, sums: readonly Sum[], collection: string, uid: string): void {
  tx.query('DELETE FROM counted_sums WHERE at < ?', tx.now - longestAway)
  for (const sum of sums)
    tx.query(
      'REPLACE INTO counted_sums (book, key, col, uid, at) VALUES (?, ?, ?, ?, ?)',
      ...sum,
      collection,
      uid,
      tx.now,
    )
}

/** When somebody changed the document; a count stays one of its moment. */
const changedAt = ({ countedAt, updatedAt }: DataMap): number => Number(countedAt ?? updatedAt ?? Number.NaN)

/**
 * Before a document of another device is stored, or removed. By its server's clock it is `time` now. Gives the counts that it
 * has changed.
 */
export function keepCounts(tx: Tx, collection: string, uid: string, data: DataMap, time: number): string[] {
  const family = tx.families.of(collection, uid)
  if (!family?.post || tx.query('SELECT 1 FROM counted_sums LIMIT 1').length === 0) return []
  const at = changedAt(data)
  const isOff = Math.abs(time - tx.now) > minute
  const postings = new Postings()
  postings.add(family, tx.getDoc(collection, uid), -1)
  postings.add(family, { collection, uid, updatedAt: at, data })
  const late = new Map<string, { count: StoredDoc; countedAt: number; moved: number }>()
  for (const [book, key, thousandths] of postings.rows()) {
    const [place] = tx.query('SELECT col, uid, at FROM counted_sums WHERE book = ? AND key = ?', book, key)
    const count = place && tx.getDoc(String(place.col), String(place.uid))
    const noted = count && isLive(count) ? changedAt(count.data) : 0
    // a count that has not been read back yet has the time of this device's clock
    const countedAt = noted === place?.at && isOff ? noted + time - tx.now : noted
    // one that is still to come was made before the clock was set back
    const isPast = countedAt < time + minute
    if (!count || !isPast || !(at < countedAt && at > countedAt - longestAway)) continue
    late.set(count.uid, { count, countedAt, moved: (late.get(count.uid)?.moved ?? 0) + thousandths })
  }
  const changed = [...late.values()].filter(({ moved }) => moved !== 0)
  return changed.map(({ count, countedAt, moved }) => {
    const qty = fromThousandths(Math.round(Number(count.data.qty) * 1000) - moved)
    const data = { qty, countedAt }
    return upsertDoc(tx, { collection: count.collection, uid: count.uid, data })
  })
}

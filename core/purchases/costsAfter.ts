import type { Doc, DocFamily } from '../database/documents/docFamily.ts'
import { docsBetween } from '../database/documents/familyDocs.ts'
import type { Tx } from '../database/Tx.ts'
import { daysLaterAt } from '../formats/dates.ts'

/** What a purchase says of an item. */
interface Bought {
  /** of one piece */
  cost: number
  /** as it was typed, without freight */
  rate: number
}

/**
 * Goods cost what their last purchase says. Gives the cost of an item once a purchase is stored, or corrected from what it was
 * `before`; none where it stays. What somebody has typed since stays, too, unless the rate itself is corrected.
 */
export function costsAfter<V extends { createdAt: number; date?: number }>(
  tx: Tx,
  family: DocFamily<V>,
  purchase: Doc<V>,
  before: Doc<V> | undefined,
  boughtOn: (purchase: Doc<V>, item: string) => Bought | undefined,
): (item: string, cost: number) => number | undefined {
  const nextDay = ({ date, createdAt }: V) => daysLaterAt(date ?? createdAt, 1, 0)
  const later = (own: Doc<V>) => docsBetween(tx, family, nextDay(own), tx.now).filter(({ uid }) => uid !== purchase.uid)
  // the newest comes first, and this one is the last of its day
  const since = later(purchase)
  const now = [...since, purchase]
  const known = before ? [...later(before), before] : since
  const last = (item: string, purchases: readonly Doc<V>[]) =>
    purchases.map((one) => ({ uid: one.uid, ...boughtOn(one, item) })).find(({ cost = 0 }) => cost > 0)
  return (item, cost) => {
    const [was, is] = [last(item, known), last(item, now)]
    const isCorrected = !was || (was.uid === is?.uid && was.rate !== is.rate)
    return isCorrected || was.cost === cost ? is?.cost : undefined
  }
}

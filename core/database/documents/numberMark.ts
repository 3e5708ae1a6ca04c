import type { ShopController } from '../../shop/ShopController.ts'
import { installId } from '../../sync/syncKeys.ts'
import { integer } from '../field.ts'
import type { Tx } from '../Tx.ts'
import { type DocOf, docFamily } from './docFamily.ts'
import { upsertDoc } from './documents.ts'

// Nothing reserves a number across devices: two that have not synced would both give out 124. So each further device of
// a shop adds a mark, as in 124.1. Whoever does not know marks reads it as 124.

/** One for each device that gives out numbers. */
export const tills = docFamily('profile', 'till_', {
  since: integer(),
  /** to the day */
  used: integer(),
})

const day = 86_400_000
/** A device that has been away for longer is no longer counted, so that a new computer in its place needs no mark. */
const goneAfter = 2 * day

const keyOf = (installation: string) => tills.keyOf(installation.slice(0, 12))

/** How many devices at work gave out numbers before this one did, as a fraction without a closing zero. */
function markOf(all: readonly DocOf<typeof tills>[], uid: string, now: number): number {
  const own = all.find((till) => till.uid === uid)
  const others = all.filter((till) => till.uid !== uid && now - till.used < goneAfter)
  const place = others.filter(
    ({ since, uid: other }) => !own || since < own.since || (since === own.since && other < uid),
  )
  const digits = place.length < 10 ? place.length : place.length + Math.floor((place.length - 1) / 9)
  return digits / 10 ** String(digits).length
}

const withMark = (no: number, mark: number) => Math.round((Math.trunc(no) + mark) * 100) / 100

/** The number as this device gives it out. */
export function markedNumber(tx: Tx, no: number): number {
  const uid = keyOf(installId(tx))
  const all = tx.listDocs('profile', tills.prefix).map(tills.read)
  const own = all.find((till) => till.uid === uid)
  if (!own || tx.now - own.used > day) upsertDoc(tx, tills.write({ since: own?.since || tx.now, used: tx.now }, uid))
  return withMark(no, markOf(all, uid, tx.now))
}

/** The same for a number that the page shows ahead. */
export const shownAhead = ({ docs, prefs }: ShopController, no: number): number =>
  withMark(no, markOf(docs.of(tills).rows, keyOf(prefs.text('install_id')), Date.now()))

import type { ShopController } from '../../shop/ShopController.ts'
import { integer } from '../field.ts'
import { installId } from '../installId.ts'
import { Tx } from '../Tx.ts'
import { type DocOf, docFamily, oldestFirst } from './docFamily.ts'
import { deleteDoc, upsertDoc } from './documents.ts'

// Nothing reserves a number across devices: two that have not synced would both give out 124. So each further device of
// a shop adds a mark of its own, as in 124.1. Whoever does not know marks reads it as 124.

/** One for each device of the shop. */
export const tills = docFamily(
  'profile',
  'till_',
  {
    /** when it joined the shop, and once it makes papers, when it began to */
    since: integer(),
    /** when it last gave out a number, to the hour; 0 for one that never has */
    used: integer(),
    /** its place among them; the first one, with 0, adds nothing to its numbers */
    mark: integer(),
  },
  { order: oldestFirst('since'), onRestore: 'keep' },
)

type Till = DocOf<typeof tills>

const hour = 3_600_000
/** A device that has been away for longer has left its place to those behind it. */
const goneAfter = 7 * 24 * hour
/**
 * One that has given out nothing since another one joined was replaced by it. It may also be selling without a connection, or
 * the shop may just have been closed over a holiday.
 */
const replacedAfter = 3 * 24 * hour

const keyOf = (installation: string) => tills.keyOf(installation.slice(0, 12))
const tillsIn = (tx: Tx) => tx.listDocs('profile', tills.prefix).map(tills.read).sort(tills.compare)

/**
 * The place of each device. Of several that began before they knew of each other the oldest keeps its place, and each of
 * the others takes the next free one, in the same order everywhere.
 */
function placesOf(all: readonly Till[]): Map<string, number> {
  const places = new Map<string, number>()
  const taken = new Set(all.map(({ mark }) => mark))
  const given = new Set<number>()
  for (const { uid, mark } of all) {
    let place = mark
    if (given.has(mark)) for (place = 0; taken.has(place); ) place++
    for (const places of [taken, given]) places.add(place)
    places.set(uid, place)
  }
  return places
}

/** The place that a device has, or would get. */
function placeOf(all: readonly Till[], uid: string): number {
  const places = placesOf(all)
  const free = () => [...all.keys(), all.length].find((place) => ![...places.values()].includes(place))!
  return places.get(uid) ?? free()
}

/** The place as a fraction without a closing zero, which would be lost: after .9 comes .11. */
function withMark(no: number, place: number): number {
  const digits = place < 10 ? place : place + Math.floor((place - 1) / 9)
  return Math.round((Math.trunc(no) + digits / 10 ** String(digits).length) * 100) / 100
}

function ownTill(tx: Tx) {
  const uid = keyOf(installId(tx))
  const all = tillsIn(tx)
  return { uid, all, own: all.find((till) => till.uid === uid), mark: placeOf(all, uid) }
}

/**
 * Gives this device a place as soon as it belongs to the shop. Devices that lose their connection before any of them has
 * made a paper then still have different numbers.
 */
export function joinTills(tx: Tx): void {
  const { uid, own, mark } = ownTill(tx)
  if (!own) upsertDoc(tx, tills.write({ since: tx.now, used: 0, mark }, uid))
}

/** This device's place, while it makes papers. A screen on which they are made asks for it when it opens. */
export function takePlace(tx: Tx): number {
  const { uid, own, mark } = ownTill(tx)
  const since = own?.used ? own.since : tx.now
  if (own?.mark !== mark || tx.now - own.used > hour) upsertDoc(tx, tills.write({ since, used: tx.now, mark }, uid))
  return mark
}

/** The number as this device gives it out. */
export const markedNumber = (tx: Tx, no: number): number => withMark(no, takePlace(tx))

/** The same for a number that is only shown ahead. */
export function shownAhead(source: ShopController | Tx, no: number): number {
  const [all, id] =
    source instanceof Tx
      ? [tillsIn(source), String(source.getPreference('install_id') ?? '')]
      : [source.docs.of(tills).rows, source.prefs.text('install_id')]
  return withMark(no, placeOf(all, keyOf(id)))
}

/** Whether the shop works with more than this device. */
export function hasOtherTills({ docs, prefs }: ShopController): boolean {
  const own = keyOf(prefs.text('install_id'))
  return docs.of(tills).rows.some(({ uid }) => uid !== own)
}

/**
 * After a pull, when all others have been heard: a device that is at work takes the place of one that no longer is. A phone
 * on which somebody has only looked at the counter must not take that of the counter itself overnight.
 */
export function moveUp(tx: Tx): void {
  const { uid, all, own } = ownTill(tx)
  if (!own || tx.now - own.used > hour) return
  const isGone = ({ since, used }: Till) => {
    const last = used || since
    return tx.now - last > (last < own.since ? replacedAfter : goneAfter)
  }
  const places = placesOf(all)
  const place = (till: Till) => places.get(till.uid)!
  const [left] = all.filter((till) => place(till) < place(own) && isGone(till)).sort((a, b) => place(a) - place(b))
  if (!left) return
  // Should it come back after all, it finds its place gone and takes another one.
  deleteDoc(tx, 'profile', left.uid)
  upsertDoc(tx, tills.write({ mark: place(left) }, uid))
}

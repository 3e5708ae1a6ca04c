import type { Post } from '#core/database/documents/docFamily.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import { accountsOf } from '#editions/shopTemplate/records.ts'
import { expiryText, isExpired } from './expiry.ts'

// Each medicine has a book of tallies. It holds the pieces of every batch, and one entry for each time a batch came in,
// whose key tells the expiry, the cost and the distributor. So a sale finds its batches without reading any document,
// and the counter knows them before the history is loaded.

/** The tally of each medicine's whole stock. */
export const stockBook = accountsOf('md').stock

const batchBooks = 'md.batches/'

// Lists look up every medicine's book, and a name that is put together anew is slow to look up.
const bookNames = new Map<string, string>()

export function batchBook(med: string): string {
  if (!bookNames.has(med)) bookNames.set(med, batchBooks + med)
  return bookNames.get(med)!
}

/** The medicines to which these books belong. */
export const medicinesOfBooks = (names: readonly string[]): Set<string> =>
  new Set(names.flatMap((name) => (name.startsWith(batchBooks) ? name.slice(batchBooks.length) : [])))

/** "a12 " and "A12" are one batch. */
export const batchKey = (text: string): string => text.trim().toUpperCase()

export interface MedicineBatch {
  key: string
  /** the batch number as it was first written; empty for pieces without one */
  text: string
  exp: number
  /** below 0 when more was sold than there was */
  stock: number
  /** of one piece; none when it is unknown */
  cost?: number
  dist: string
  /** when it first came in */
  since: number
  /** Pieces without a number are counted as one batch, but they are of many: these, by their expiry. */
  parts?: MedicineBatch[]
}

/** What a purchase says about a batch counts before a correction, and that before a return. */
export const sources = { purchase: 0, correction: 1, returned: 2 }

type Arrival = [source: number, date: number, text: string, exp: number, cost: number, dist: string]

const [piecesMark, expiryMark, arrivalMark] = ['=', '~', '[']

/** Stands for the expiry of pieces that were sold before their purchase was typed. */
const notYetTyped = -1

/** The tally of a batch's pieces. */
export const piecesIn = (med: string, batch: string) => [batchBook(med), piecesMark + batchKey(batch)] as const

/** Pieces without a number are of many batches, so they are counted by their expiry, too. */
export function postPieces(post: Post, med: string, batch: string, exp: number, pieces: number): void {
  post(stockBook, med, pieces)
  post(...piecesIn(med, batch), pieces)
  if (!batchKey(batch)) post(batchBook(med), expiryMark + exp, pieces)
}

export const postArrival = (post: Post, med: string, arrival: Arrival): void =>
  post(batchBook(med), JSON.stringify(arrival), 1)

const expiryOrder = ({ exp }: { exp: number }) => (exp > 0 ? exp : 999_999)

const firstOut = (a: MedicineBatch, b: MedicineBatch) => expiryOrder(a) - expiryOrder(b) || a.since - b.since

function batchIn(batches: Map<string, MedicineBatch>, key: string, text = key): MedicineBatch {
  if (!batches.has(key)) batches.set(key, { key, text: text.trim(), exp: 0, stock: 0, dist: '', since: 0 })
  return batches.get(key)!
}

/** The batches that these arrivals tell of, still without their pieces. */
function arrived(arrivals: readonly Arrival[], keyOf: (text: string, exp: number) => string) {
  const batches = new Map<string, MedicineBatch>()
  for (const [source, date, text, exp, cost, dist] of arrivals) {
    const batch = batchIn(batches, keyOf(text, exp), text)
    if (batch.exp <= 0) batch.exp = exp
    if (cost > 0 && (source === sources.purchase || !batch.cost)) batch.cost = cost
    if (source === sources.purchase) batch.dist = dist
    if (source !== sources.returned) batch.since = Math.min(batch.since || date, date)
  }
  return batches
}

/** All batches in a medicine's book, the earliest expiry first; of equal ones that which came in first. */
export function readBatches(sums: ReadonlyMap<string, number>): MedicineBatch[] {
  // Sorted as texts first, so that the page and the database agree on entries of the same moment.
  const keys = [...sums.keys()].sort()
  const arrivals = keys.filter((key) => key.startsWith(arrivalMark)).map((key): Arrival => JSON.parse(key))
  arrivals.sort((a, b) => a[0] - b[0] || a[1] - b[1])
  const batches = arrived(arrivals, batchKey)
  for (const key of keys) if (key.startsWith(piecesMark)) batchIn(batches, key.slice(1)).stock = sums.get(key)!
  const unnumbered = batches.get('')
  if (unnumbered) {
    const withoutNumber = arrivals.filter(([, , text, exp]) => !batchKey(text) && exp !== notYetTyped)
    unnumbered.parts = partsByExpiry(unnumbered.stock, sums, withoutNumber)
    unnumbered.exp = unnumbered.parts.find(({ stock }) => stock > 0)?.exp ?? 0
  }
  return [...batches.values()].sort(firstOut)
}

/** The pieces without a number, which are `total`, by their expiry: the earliest first. */
function partsByExpiry(total: number, sums: ReadonlyMap<string, number>, arrivals: readonly Arrival[]) {
  const parts = arrived(arrivals, (_, exp) => expiryMark + exp)
  // Pieces of an unknown expiry, such as the first stock, are taken to have that of the newest purchase.
  const unknown = batchIn(parts, `${expiryMark}0`, '')
  unknown.exp = arrivals.findLast(([source]) => source === sources.purchase)?.[3] ?? 0
  for (const [key, pieces] of sums) {
    if (!key.startsWith(expiryMark) || key === expiryMark + notYetTyped) continue
    // What was sold beyond the pieces of an expiry was of the unknown ones.
    const part = pieces > 0 ? batchIn(parts, key, '') : unknown
    part.stock += pieces
  }
  const earliestFirst = [...parts.values()].sort(firstOut)
  // What was sold before its purchase was typed was of the earliest that are left: the later ones make up the stock.
  let left = Math.max(total, 0)
  for (const part of earliestFirst.toReversed()) {
    part.stock = Math.min(Math.max(part.stock, 0), left)
    left -= part.stock
  }
  // Those that came back after a count had made up for them are of an unknown one, too.
  unknown.stock += left
  return earliestFirst
}

/** The expiry under which a batch's pieces are counted: an unknown one stays unknown. */
export const countedExpiry = ({ key, text, exp }: MedicineBatch): number =>
  text ? exp : Number(key.slice(1) || notYetTyped)

/** As they are sold and sent back: pieces without a number by their expiry. */
export const byExpiry = (batches: readonly MedicineBatch[]): MedicineBatch[] =>
  batches.flatMap((batch) => (batch.stock > 0 && batch.parts?.filter(({ stock }) => stock > 0)) || batch).sort(firstOut)

/** A medicine's batches inside an operation. */
export const storedBatches = (tx: Tx, med: string): MedicineBatch[] => readBatches(talliesOf(tx, batchBook(med)))

/** Pieces of a bill's line: their batch, its expiry, and how many. */
export interface BatchAlloc {
  b: string
  e: number
  q: number
}

export interface Allocation {
  alloc: BatchAlloc[]
  /** pieces that no batch had */
  short: number
}

interface SaleRules {
  fifo: boolean
  blockExpired: boolean
}

/** Gives out the batches for one bill, line after line, so that two lines never take the same pieces. */
export function batchAllocator(batchesOf: (med: string) => readonly MedicineBatch[], rules: SaleRules, now: number) {
  const shelves = new Map<string, MedicineBatch[]>()
  const shelfOf = (med: string) => {
    const sellable = byExpiry(batchesOf(med)).filter(
      ({ stock, exp }) => stock > 0 && !(rules.blockExpired && isExpired(exp, now)),
    )
    if (!rules.fifo) sellable.reverse()
    // Pieces without a batch number go last.
    return sellable.map((batch) => ({ ...batch })).sort((a, b) => Number(!a.text) - Number(!b.text))
  }
  return (med: string, pieces: number): Allocation => {
    if (!shelves.has(med)) shelves.set(med, shelfOf(med))
    const taken: Allocation = { alloc: [], short: pieces }
    for (const batch of shelves.get(med)!) {
      const q = Math.min(batch.stock, taken.short)
      if (q <= 0) continue
      batch.stock -= q
      taken.short -= q
      taken.alloc.push({ b: batch.text, e: countedExpiry(batch), q })
    }
    if (taken.short > 0) taken.alloc.push({ b: '', e: notYetTyped, q: taken.short })
    return taken
  }
}

/** At what it has cost, or at the medicine's trade price where that is unknown. */
export const pieceCost = (batch: MedicineBatch, medicine: { tp: number }): number => batch.cost ?? medicine.tp

export const batchName = ({ text }: MedicineBatch): string => text || '(bina batch)'

/** Says that a batch keeps the expiry that it came in with. Pieces without a number have their own. */
export function otherExpiry(batches: readonly MedicineBatch[], text: string, exp: number): string | undefined {
  const batch = batches.find(({ key }) => key === batchKey(text))
  if (!batch?.key || batch.exp <= 0 || exp <= 0 || batch.exp === exp) return undefined
  return `${batch.text} ki expiry ${expiryText(batch.exp)} likhi hai. Doosri expiry ke liye batch # alag likhein.`
}

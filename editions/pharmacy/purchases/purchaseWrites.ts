import { liveDoc } from '#core/database/documents/documents.ts'
import { markedKeys } from '#core/database/documents/familyDocs.ts'
import { withIds } from '#core/database/documents/listItems.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { costsAfter } from '#core/purchases/costsAfter.ts'
import { givePrices } from '#core/purchases/givePrices.ts'
import { bringBackParty } from '#editions/shopTemplate/parties/bringBackParty.ts'
import { deleteSupplier } from '#editions/shopTemplate/parties/partyWrites.ts'
import { isOtherPrice } from '#editions/shopTemplate/purchases/purchase.ts'
import { deletePurchase as deleteBooksPurchase } from '#editions/shopTemplate/purchases/purchaseWrites.ts'
import { addRecord, changeRecord, neededRecord } from '#editions/shopTemplate/records.ts'
import { undoMovesFor } from '#editions/shopTemplate/stock/stockWrites.ts'
import { pharmacy } from '../kind.ts'
import { type Medicine, medicines, piecesNow } from '../medicines/medicine.ts'
import { undoPacks } from '../medicines/medicineWrites.ts'
import { distributors } from '../parties/party.ts'
import { addPhoto, purchaseOwner } from '../photos/photo.ts'
import { batchAllocator, batchKey, storedBatches } from '../stock/batches.ts'
import { soldBefore, stockMoves } from '../stock/stockMove.ts'
import {
  billCountBook,
  linePieces,
  type Purchase,
  type PurchaseLine,
  purchases,
  purchaseTotal,
  tradePrice,
} from './purchase.ts'

/** As many packs leave the stock as came in. */
export function deletePurchase(tx: Tx, uid: string, keepsMoney?: boolean): void {
  const purchase = liveDoc(tx, purchases, uid)
  deleteBooksPurchase(tx, pharmacy, uid, keepsMoney)
  undoPacks(tx, uid, packsOn(purchase?.lines ?? []), -1)
}

const packsOn = (lines: readonly PurchaseLine[], sign = 1) =>
  lines.map((line) => ({ ...line, packs: sign * (line.qty + line.bonus), pieces: sign * linePieces(line) }))

/** The packs by which a change of a bill's lines changes the stock. */
function changedPacks(before: readonly PurchaseLine[], after: readonly PurchaseLine[]) {
  const kindOf = ({ med, batch, unit, factor }: PurchaseLine) => [med, batch, unit, factor].join()
  const alike = Map.groupBy([...packsOn(after), ...packsOn(before, -1)], kindOf)
  return [...alike.values()].map((group) => ({
    ...group[0],
    packs: sumOf(group, ({ packs }) => packs),
    pieces: sumOf(group, ({ pieces }) => pieces),
  }))
}

type NamedBatch = Pick<PurchaseLine, 'med' | 'batch' | 'exp'>

/** Why a line cannot stand on a bill. */
export function lineProblem({ qty, bonus, tpUnit, disc, rate }: PurchaseLine): string | undefined {
  if (Math.min(qty, bonus, tpUnit, rate) < 0) return 'Tadaad aur rate minus nahi ho sakte'
  return disc >= 0 && disc <= 100 ? undefined : 'Discount 0 se 100% tak likhein'
}

/** Stores a distributor's bill with its photo. The same uid twice makes one bill. */
export function addPurchase(tx: Tx, uid: string, values: Partial<Purchase>, photo = ''): Purchase {
  const saved = liveDoc(tx, purchases, uid)
  if (saved) return saved
  const bill = checked(tx, { dist: '', lines: [], paid: 0, ...values })
  const purchase = addRecord(tx, purchases, uid, { ...values, ...bill })
  return applyPurchase(tx, purchase, photo, undefined, namedBefore(tx, purchase))
}

/** The batches that this distributor's bill named when it was typed in before, and deleted. */
function namedBefore(tx: Tx, { dist, billNo }: Purchase): NamedBatch[] {
  const deleted = markedKeys(tx, purchases).map((uid) => purchases.read(tx.getDoc(purchases.collection, uid)!))
  return deleted.flatMap(({ uid, lines, ...bill }) => {
    if (bill.dist !== dist || bill.billNo !== billNo) return []
    const moves = tx.listDocs(stockMoves.collection, stockMoves.keyOf(`${uid}_`))
    return [...lines, ...moves.map(stockMoves.read)]
  })
}

/** A form gives the bill as it has `seen` it. */
export function changePurchase(tx: Tx, uid: string, changes: Partial<Purchase>, photo = '', seen?: Purchase): Purchase {
  const stored = neededRecord(tx, purchases, uid, 'Purchase')
  refuseOverNewer(stored, changes, seen)
  const bill = checked(tx, { ...stored, ...changes }, stored.lines)
  const purchase = changeRecord(tx, purchases, uid, { ...changes, ...bill }, 'Purchase')
  bringBackParty(tx, pharmacy, 'dist', stored.dist)
  undoPacks(tx, tx.newDocId(''), changedPacks(stored.lines, purchase.lines), 1)
  return applyPurchase(tx, purchase, photo, stored)
}

function checked(tx: Tx, { dist, lines, paid }: Pick<Purchase, 'dist' | 'lines' | 'paid'>, stored?: PurchaseLine[]) {
  if (!dist) refuse('Distributor chunein')
  neededRecord(tx, distributors, dist, 'Distributor')
  if (lines.length === 0) refuse('Kam se kam 1 dawai add karein')
  for (const line of lines) {
    const problem = lineProblem(line)
    if (problem) refuse(`${line.name}: ${problem}`)
  }
  return { lines: withIds(tx, lines, stored), total: purchaseTotal({ lines }), paid: Math.max(paid, 0) }
}

/**
 * Each medicine takes the prices of its first line, and this distributor if it has none. Of a bill that was changed only
 * the prices count that were not on it `before`: the medicines may have others by now.
 */
function applyPurchase(
  tx: Tx,
  purchase: Purchase,
  image: string,
  before: Purchase | undefined,
  deleted: readonly NamedBatch[] = [],
): Purchase {
  const linesBefore = before?.lines ?? []
  const named = [...linesBefore, ...deleted, ...undoMovesFor(tx, stockMoves, purchase.uid)]
  const costOf = costsAfter(tx, purchases, purchase, before, ({ lines }, id) => {
    const line = lines.find(({ med }) => med === id)
    if (!line) return undefined
    // its packing may have been corrected since it was bought
    const factor = piecesNow(liveDoc(tx, medicines, id), line.unit, 1, line.factor)
    const cost = roundTo3Decimals(tradePrice({ ...line, factor }))
    return { cost, rate: cost }
  })
  const bought = new Set(purchase.lines.map(({ med }) => med))
  givePrices(tx, [medicines, purchases], purchase, [...bought], ({ uid, tp, rate, dist }) => {
    const line = purchase.lines.find(({ med }) => med === uid)!
    const known = linesBefore.find(({ med }) => med === uid)
    const cost = costOf(uid, tp)
    return {
      ...(cost && { tp: cost }),
      ...(isOtherPrice(line.rate, rate, known?.rate) && { rate: line.rate }),
      ...(!dist && { dist: purchase.dist }),
    }
  })
  for (const med of bought) {
    const medicine = liveDoc(tx, medicines, med)
    if (medicine) takeSoldBefore(tx, medicine, purchase, named)
  }
  if (image) addPhoto(tx, { owner: purchaseOwner(purchase.uid), image, caption: `Bill ${purchase.billNo}` })
  return liveDoc(tx, purchases, purchase.uid)!
}

/**
 * Pieces that were sold before their purchase was typed in, or from a batch that was `named` on it by mistake, came out of its
 * batches, or else of the oldest that are there now.
 */
function takeSoldBefore(tx: Tx, medicine: Medicine, { uid, lines }: Purchase, named: readonly NamedBatch[]): void {
  const expiriesOn = (all: typeof named) =>
    new Map(all.flatMap(({ med, batch, exp }) => (med === medicine.uid ? [[batchKey(batch), exp]] : [])))
  const [own, expiries] = [expiriesOn(lines), expiriesOn(named)]
  const batches = storedBatches(tx, medicine.uid).sort((a, b) => Number(own.has(b.key)) - Number(own.has(a.key)))
  const lacking = batches.filter(({ key, stock }) => stock < 0 && (!key || expiries.has(key)))
  const missing = -sumOf(lacking, ({ stock }) => stock)
  if (missing === 0) return
  const allocate = batchAllocator(() => batches, { fifo: true, blockExpired: true }, tx.now)
  const { alloc, short } = allocate(medicine, missing)
  const moves = (short > 0 ? alloc.slice(0, -1) : alloc).map(({ b, e, q }) => ({ batch: b, exp: e, qty: -q }))
  let left = missing - short
  for (const { key, text, exp, stock } of lacking) {
    const qty = Math.min(-stock, left)
    left -= qty
    moves.push({ batch: text, exp: exp || (expiries.get(key) ?? 0), qty })
  }
  for (const [at, move] of moves.entries()) {
    const values = { ...move, med: medicine.uid, reason: soldBefore, note: 'Pehle bik chuki thi' }
    if (move.qty !== 0) addRecord(tx, stockMoves, stockMoves.keyOf(`${uid}_${medicine.uid}_${at}`), values)
  }
}

export function deleteDistributor(tx: Tx, uid: string): void {
  if (tally(tx, billCountBook, uid) > 0) refuse(hasBills)
  deleteSupplier(tx, pharmacy, uid)
}

export const hasBills = 'Is distributor ke bills hain — delete nahi ho sakta'

import { noteCount } from '#core/database/documents/countedSums.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { addRecord, changeRecord, checkBarcode, neededRecord } from '#editions/shopTemplate/records.ts'
import { batchKey, countedExpiry, type MedicineBatch, pieceCost, piecesIn, storedBatches } from '../stock/batches.ts'
import { isExpired } from '../stock/expiry.ts'
import { type StockMove, stockMoves } from '../stock/stockMove.ts'
import { type Medicine, medicines } from './medicine.ts'

const noName = 'Dawai ka naam likhein'

/** Stores a medicine together with its first stock. */
export function addMedicine(
  tx: Tx,
  uid: string,
  values: Partial<Medicine>,
  opening?: Pick<StockMove, 'batch' | 'exp' | 'qty'>,
): Medicine {
  const saved = liveDoc(tx, medicines, uid)
  if (saved) return saved
  if (!values.name?.trim()) refuse(noName)
  checkBarcode(tx, medicines, uid, values.barcode)
  const medicine = addRecord(tx, medicines, uid, values)
  if (opening && opening.qty > 0) {
    const move = { ...opening, batch: batchKey(opening.batch), reason: 'opening', note: 'Shuru ka stock' }
    addRecord(tx, stockMoves, tx.newDocId(stockMoves.prefix), { ...move, med: uid, tp: medicine.tp })
  }
  return medicine
}

/** Answers how many were stored. */
export function addMedicines(tx: Tx, rows: readonly (Partial<Medicine> & { uid: string })[]): number {
  for (const row of rows) addMedicine(tx, row.uid, row)
  return rows.length
}

/** Its stock is counted in pieces, of which there are as many in whatever packing. */
export function changeMedicine(tx: Tx, uid: string, changes: Partial<Medicine>): Medicine {
  if (changes.name?.trim() === '') refuse(noName)
  checkBarcode(tx, medicines, uid, changes.barcode)
  return changeRecord(tx, medicines, uid, changes, 'Dawai')
}

/** Its bills, purchases and corrections stay as they are. */
export function deleteMedicine(tx: Tx, uid: string): void {
  removeDoc(tx, medicines, uid)
}

export interface Correction extends Pick<StockMove, 'med' | 'batch' | 'exp' | 'qty' | 'reason'> {
  /** whether `qty` is what was counted of the batch, or is added or taken away */
  mode: 'set' | 'add' | 'sub'
}

/** Pieces without a number are counted together. Those that are missing were of the earliest; what is `kept` goes last. */
function missingByExpiry(whole: MedicineBatch, missing: number, isKept: (part: MedicineBatch) => boolean) {
  const changes: Pick<StockMove, 'exp' | 'qty'>[] = []
  let left = missing
  for (const part of whole.parts!.toSorted((a, b) => Number(isKept(a)) - Number(isKept(b)))) {
    const qty = Math.min(left, part.stock)
    if (qty > 0) changes.push({ exp: countedExpiry(part), qty: -qty })
    left -= qty
  }
  return left > 0 ? [...changes, { exp: countedExpiry(whole), qty: -left }] : changes
}

/** Stores the difference to the batch's stock as it is now, and nothing when there is none. */
export function correctStock(tx: Tx, uid: string, { mode, qty, ...move }: Correction): void {
  if (!Number.isInteger(qty) || qty < 0) refuse('Tadaad likhein')
  if (liveDoc(tx, stockMoves, uid)) return
  const medicine = neededRecord(tx, medicines, move.med, 'Dawai')
  const key = batchKey(move.batch)
  const batches = storedBatches(tx, move.med)
  const batch = batches.find((one) => one.key === key)
  const change = { set: qty - (batch?.stock ?? 0), add: qty, sub: -qty }[mode]
  if (change === 0) return
  const tp = batch ? pieceCost(batch, medicine) : medicine.tp
  // Expired pieces are not sold, so they are still there.
  const isKept = ({ exp }: MedicineBatch) => move.reason !== 'expired' && isExpired(exp, tx.now)
  // What is found without a number is of the latest expiry, unless one is typed, or makes up for what was sold too early.
  const exp = batch?.parts
    ? move.exp || (batch.stock < 0 ? countedExpiry(batch) : batch.parts.at(-1)!.exp)
    : batch?.exp || move.exp
  const changes = batch?.parts && change < 0 ? missingByExpiry(batch, -change, isKept) : [{ exp, qty: change }]
  for (const [at, changed] of changes.entries()) {
    const id = at === 0 ? uid : tx.newDocId(stockMoves.prefix)
    addRecord(tx, stockMoves, id, { ...move, batch: batch?.text ?? key, ...changed, tp })
  }
  if (mode !== 'set') return
  noteCount(tx, [piecesIn(move.med, key)], stockMoves.collection, uid)
  // What was thrown or given away was there. What is only missing went out as pieces of a batch that had none left, such as goods
  // sold before their purchase was typed.
  if (move.reason !== 'theek' && move.reason !== 'lost') return
  let missing = -change
  for (const other of batches) {
    const found = Math.min(missing, -other.stock)
    if (found <= 0) continue
    const [exp, tp] = [countedExpiry(other), pieceCost(other, medicine)]
    const settled = { ...move, batch: other.text, exp, qty: found, tp }
    const { uid } = addRecord(tx, stockMoves, tx.newDocId(stockMoves.prefix), settled)
    noteCount(tx, [piecesIn(move.med, other.key)], stockMoves.collection, uid)
    missing -= found
  }
}

import { noteCount } from '#core/database/documents/countedSums.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { addRecord, changeRecord, checkBarcode, neededRecord } from '#editions/shopTemplate/records.ts'
import { batchKey, pieceCost, piecesIn, storedBatches } from '../stock/batches.ts'
import { type StockMove, stockMoves } from '../stock/stockMove.ts'
import { type Medicine, medicines } from './medicine.ts'

const noName = 'Dawai ka naam likhein'

/** No loss, and no gain. */
const firstStock = { reason: 'opening', note: 'Shuru ka stock' }

/** `tp` is the cost of a piece, where that of the medicine is another one. */
type Opening = Pick<StockMove, 'batch' | 'exp' | 'qty'> & Partial<Pick<StockMove, 'tp'>>

/** Stores a medicine together with its first stock. */
export function addMedicine(tx: Tx, uid: string, values: Partial<Medicine>, ...openings: Opening[]): Medicine {
  const saved = liveDoc(tx, medicines, uid)
  if (saved) return saved
  if (!values.name?.trim()) refuse(noName)
  checkBarcode(tx, medicines, uid, values.barcode)
  const medicine = addRecord(tx, medicines, uid, values)
  for (const { tp = medicine.tp, exp, ...opening } of openings) {
    const [batch, qty] = [batchKey(opening.batch), Math.max(opening.qty, 0)]
    // A batch that is known before it is counted waits to be.
    if (qty === 0 && !batch && exp <= 0) continue
    addRecord(tx, stockMoves, tx.newDocId(stockMoves.prefix), { batch, exp, qty, ...firstStock, med: uid, tp })
  }
  return medicine
}

/** Answers how many were stored. */
export function addMedicines(
  tx: Tx,
  rows: readonly (Partial<Medicine> & { uid: string; openings?: Opening[] })[],
): number {
  for (const { openings = [], ...row } of rows) addMedicine(tx, row.uid, row, ...openings)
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

/**
 * Stores the difference to the batch's stock as it is now, and nothing when there is none. An expiry other than the batch's
 * corrects it.
 */
export function correctStock(tx: Tx, uid: string, { mode, qty, ...move }: Correction): void {
  if (!Number.isInteger(qty) || qty < 0) refuse('Tadaad likhein')
  const medicine = neededRecord(tx, medicines, move.med, 'Dawai')
  const key = batchKey(move.batch)
  const batch = storedBatches(tx, move.med).find((one) => one.key === key)
  if (batch && move.exp > 0 && move.exp !== batch.exp) {
    const mend = { med: move.med, batch: batch.text, exp: move.exp, mends: true, ...firstStock }
    addRecord(tx, stockMoves, tx.newDocId(stockMoves.prefix), mend)
  }
  const change = { set: qty - (batch?.stock ?? 0), add: qty, sub: -qty }[mode]
  if (change === 0) return
  const tp = batch ? pieceCost(batch, medicine) : medicine.tp
  addRecord(tx, stockMoves, uid, { ...move, batch: batch?.text ?? key, exp: move.exp || batch?.exp, qty: change, tp })
  if (mode === 'set') noteCount(tx, [piecesIn(move.med, key)], stockMoves.collection, uid)
}

import { currencyIn } from '../database/currencyIn.ts'
import { isRemoved } from '../database/documents/collections.ts'
import { tally } from '../database/documents/tallies.ts'
import type { DataMap } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'
import { amountText } from '../formats/numberText.ts'
import { type Sale, saleItems, sales } from '../sales/sale.ts'
import { noteBoth } from '../sync/undoneDeeds.ts'
import { type ImeiRecord, lostNote, unitNumberKey, unitStock } from './imeiRecord.ts'
import { getUnit, unitsInStock, unitsOfItem } from './imeiUnits.ts'

/**
 * Before a unit comes from another device: that one may have sold it while this one did, too. It can be on the later bill
 * only, so people are told of both.
 */
export function noteSoldTwice(tx: Tx, uid: string, { saleUid }: DataMap): void {
  const unit = getUnit(tx, uid)
  if (!unit?.saleUid || !saleUid || unit.saleUid === saleUid) return
  const [own, other] = [unit.saleUid, String(saleUid)].map((key) => tx.find(sales, 'uid', key))
  if (!own || own.isReturned || other?.isReturned) return
  const bills = [own, other].map((bill) => bill?.billNumber).filter(Boolean)
  const deed = `${unit.model} (IMEI ${unit.imei}) do bills par: ${bills.join(' aur ')}, ${currencyIn(tx)} ${amountText(unit.soldPrice)}`
  noteBoth(tx, `${uid}_${own.uid}`, deed)
}

/**
 * Nor can another counter have sent back, deleted or renamed what this one has sold, or the other way round: both have moved
 * the stock.
 */
export function noteSoldAndGone(tx: Tx, uid: string, data: DataMap): void {
  const unit = getUnit(tx, uid)
  const saleUid = isRemoved(data) ? unit?.saleUid : data.saleUid
  const bill = saleUid ? tx.find(sales, 'uid', String(saleUid)) : undefined
  if (!unit || !bill || bill.isReturned) return
  const gone = howGone(tx, unit, data, bill)
  if (!gone) return
  const deed = `${unit.model} (IMEI ${unit.imei}): bill ${bill.billNumber} par bika, aur ${gone}`
  noteBoth(tx, `${uid}_${bill.uid}`, deed)
}

function howGone(tx: Tx, unit: ImeiRecord, data: DataMap, bill: Sale): string | undefined {
  if (isRemoved(data)) return 'delete'
  const isSentBack = Number(data.supRetAt ?? 0) > Number(data.returnedAt ?? 0) && !(unit.saleUid && unit.supRetAt)
  if (isSentBack) return data.supRetNote === lostNote ? lostNote : 'supplier wapsi'
  return isOtherModel(tx, unit, data, bill) ? 'model badla' : undefined
}

/** Whether the unit got its model here, in stock, while its bill took it from another product. */
function isOtherModel(tx: Tx, unit: ImeiRecord, { productUid }: DataMap, { id }: Sale): boolean {
  if (unit.status !== 'stock' || unit.productUid !== productUid) return false
  const line = tx.list(saleItems, 'saleId', id).find((item) => unitsOfItem([unit], item).length > 0)
  return line !== undefined && line.productUid !== productUid
}

/**
 * Nor can one unit lie in stock twice. Two counters that take it in owe its supplier twice, and people are told. Call it
 * after all that came with it: the unit that had this number may be gone by then.
 */
export function noteTakenInTwice(tx: Tx, uid: string): void {
  const unit = getUnit(tx, uid)
  const number = unitNumberKey(unit?.imei ?? '')
  if (unit?.status !== 'stock' || tally(tx, unitStock.byNumber, number) < 2) return
  const deed = `${unit.model} (IMEI ${unit.imei}) do dafa stock mein`
  // the shop may buy the same phone again one day, and again twice
  const units = unitsInStock(tx, number).map((one) => one.uid)
  noteBoth(tx, `in_${units.sort().join('_')}`, deed)
}

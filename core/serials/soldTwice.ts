import { currencyIn } from '../database/currencyIn.ts'
import { isRemoved } from '../database/documents/collections.ts'
import { tally } from '../database/documents/tallies.ts'
import type { DataMap } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'
import { amountText } from '../formats/numberText.ts'
import { type Sale, saleItems, sales } from '../sales/sale.ts'
import type { PulledDoc } from '../sync/protocol.ts'
import { noteBoth } from '../sync/undoneDeeds.ts'
import { type ImeiRecord, imeiUnits, lostNote, unitNumberKey, unitStock } from './imeiRecord.ts'
import { getUnit, unitsInStock, unitsOfItem } from './imeiUnits.ts'

/** Call it before a pulled document is stored: both counters may have sold the unit, or one while it left at the other. */
export function noteSoldElsewhere(tx: Tx, collection: string, uid: string, data: DataMap): void {
  const unit = collection === imeiUnits.collection && getUnit(tx, uid)
  if (!unit) return
  noteSoldTwice(tx, unit, data)
  noteSoldAndGone(tx, unit, data)
}

/** Two counters may have sold the same unit. It can be on the later bill only, so people are told of both. */
function noteSoldTwice(tx: Tx, unit: ImeiRecord, { saleUid }: DataMap): void {
  if (!unit.saleUid || !saleUid || unit.saleUid === saleUid) return
  const [own, other] = [unit.saleUid, String(saleUid)].map((key) => tx.find(sales, 'uid', key))
  if (!own || own.isReturned || other?.isReturned) return
  const bills = [own, other].map((bill) => bill?.billNumber).filter(Boolean)
  const deed = `${unit.model} (IMEI ${unit.imei}) do bills par: ${bills.join(' aur ')}, ${currencyIn(tx)} ${amountText(unit.soldPrice)}`
  noteBoth(tx, `${unit.uid}_${own.uid}`, deed)
}

/**
 * Nor can another counter have sent back, deleted or renamed what this one has sold, or the other way round: both have moved
 * the stock.
 */
function noteSoldAndGone(tx: Tx, unit: ImeiRecord, data: DataMap): void {
  const saleUid = isRemoved(data) ? unit.saleUid : data.saleUid
  const bill = saleUid ? tx.find(sales, 'uid', String(saleUid)) : undefined
  if (!bill || bill.isReturned) return
  const gone = howGone(tx, unit, data, bill)
  if (!gone) return
  const deed = `${unit.model} (IMEI ${unit.imei}): bill ${bill.billNumber} par bika, aur ${gone}`
  noteBoth(tx, `${unit.uid}_${bill.uid}`, deed)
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
 * after all documents that came together are stored: the unit that had this number may be gone by then.
 */
export function noteTakenInTwice(tx: Tx, collection: string, docs: readonly PulledDoc[]): void {
  for (const { data } of collection === imeiUnits.collection ? docs : []) {
    const number = unitNumberKey(String(data.imei ?? ''))
    if (data.status !== 'stock' || tally(tx, unitStock.byNumber, number) < 2) continue
    // the shop may buy the same phone again one day, and again twice
    const units = unitsInStock(tx, number).map(({ uid }) => uid)
    noteBoth(tx, `in_${units.sort().join('_')}`, `${data.model} (IMEI ${data.imei}) do dafa stock mein`)
  }
}

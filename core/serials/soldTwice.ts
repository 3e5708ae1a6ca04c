import { upsertDoc } from '../database/documents/documents.ts'
import { tally } from '../database/documents/tallies.ts'
import type { DataMap } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'
import { amountText } from '../formats/numberText.ts'
import { sales } from '../sales/sale.ts'
import { undoneDeeds } from '../sync/undoneDeeds.ts'
import { unitNumberKey, unitStock } from './imeiRecord.ts'
import { getUnit } from './imeiUnits.ts'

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
  const deed = `${unit.model} (IMEI ${unit.imei}) do bills par: ${bills.join(' aur ')}, Rs ${amountText(unit.soldPrice)}`
  upsertDoc(tx, undoneDeeds.write({ deed, at: tx.now }, undoneDeeds.keyOf(`${uid}_${own.uid}`)))
}

/** Nor can one unit lie in stock twice. Two counters that take it in owe its supplier twice, and people are told. */
export function noteTakenInTwice(tx: Tx, uid: string, { imei, model, status }: DataMap): void {
  const number = unitNumberKey(String(imei ?? ''))
  if (status !== 'stock' || !number || getUnit(tx, uid) || tally(tx, unitStock.byNumber, number) === 0) return
  const deed = `${model} (IMEI ${imei}) do dafa stock mein`
  upsertDoc(tx, undoneDeeds.write({ deed, at: tx.now }, undoneDeeds.keyOf(`in_${number}`)))
}

import { liveDoc, upsertDoc } from '../database/documents/documents.ts'
import { tally } from '../database/documents/tallies.ts'
import type { Tx } from '../database/Tx.ts'
import { isSameRate } from '../formats/tolerances.ts'
import type { Product } from '../products/product.ts'
import { type ImeiRecord, imeiUnits, unitStock } from './imeiRecord.ts'

/** The phones of a model sell at prices of their own. Those that have the model's go with it when it changes. */
export function repriceUnits(tx: Tx, { uid, salePrice: before }: Product, now: number): void {
  if (!(before > 0 && now > 0) || isSameRate(before, now) || tally(tx, unitStock.byProduct, uid) <= 0) return
  const rows = tx.query<{ uid: string }>(
    // the key is tested first, so that the photos in this collection are never read
    "SELECT uid FROM docs WHERE col = 'imei' AND instr(uid, '_') = 0 AND json_extract(data, '$.productUid') = ?",
    uid,
  )
  for (const row of rows) {
    const unit = liveDoc(tx, imeiUnits, row.uid)
    if (unit?.status === 'stock' && isSameRate(unit.salePrice, before))
      upsertDoc(tx, imeiUnits.write({ salePrice: now }, unit.uid))
  }
}

/** What a sold unit would be marked with today: one that had its model's price has gone with it. */
export const markedToday = ({ salePrice, modelRate }: ImeiRecord, model: Product | undefined): number =>
  model && model.salePrice > 0 && modelRate > 0 && isSameRate(salePrice, modelRate) ? model.salePrice : salePrice

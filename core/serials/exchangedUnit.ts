import { upsertDoc } from '../database/documents/documents.ts'
import type { Tx } from '../database/Tx.ts'
import { products } from '../products/product.ts'
import { adjustStock } from '../products/productWrites.ts'
import type { Sale } from '../sales/sale.ts'
import { type ImeiRecord, imeiUnits } from './imeiRecord.ts'
import { getUnit } from './imeiUnits.ts'

/** The phone that the customer gave as a part of the price: it came into stock at the moment of the bill. */
export const exchangedUnitOf = (units: readonly ImeiRecord[], sale: Pick<Sale, 'timestamp'>): ImeiRecord | undefined =>
  units.find(({ source, addedAt }) => source === 'tradein' && addedAt === sale.timestamp)

/** What the cashier is told to give back beside the money. */
export const exchangedUnitBack = ({ model, imei }: ImeiRecord): string =>
  `Exchange wala phone wapas dein: ${model}${imei && ` (${imei})`}`

/**
 * The customer gets the phone back that he had given for a returned bill, unless it has been sold. So much less money is
 * paid back as it had counted for, its `paidCash`.
 */
export function giveBackExchangedUnit(tx: Tx, sale: Sale): ImeiRecord | undefined {
  // The key is tested first, so that the photos in this collection are never read.
  const rows = tx.query<{ uid: string }>(
    "SELECT uid FROM docs WHERE col = 'imei' AND instr(uid, '_') = 0 AND json_extract(data, '$.addedAt') = ?",
    sale.timestamp,
  )
  const unit = exchangedUnitOf(
    rows.map(({ uid }) => getUnit(tx, uid)!),
    sale,
  )
  if (unit?.status !== 'stock') return undefined
  const product = unit.productUid ? tx.find(products, 'uid', unit.productUid) : undefined
  if (product) adjustStock(tx, product.id, -1, `IMEI ${unit.imei} customer ko wapas`)
  const back = {
    status: 'supret',
    supRetAt: tx.now,
    supRetAmount: unit.paidCash,
    supRetNote: `Bill ${sale.billNumber}`,
  }
  upsertDoc(tx, imeiUnits.write(back, unit.uid))
  return unit
}

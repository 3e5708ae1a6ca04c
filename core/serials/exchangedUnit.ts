import { upsertDoc } from '../database/documents/documents.ts'
import type { Tx } from '../database/Tx.ts'
import { exceeds } from '../formats/tolerances.ts'
import { products } from '../products/product.ts'
import { adjustStock } from '../products/productWrites.ts'
import type { Sale } from '../sales/sale.ts'
import { type ImeiRecord, imeiUnits } from './imeiRecord.ts'
import { getUnit } from './imeiUnits.ts'

/** The phone that the customer gave as a part of the price: it came into stock at the moment of the bill, or of an earlier one. */
export const exchangedUnitOf = (
  units: readonly ImeiRecord[],
  sale: Pick<Sale, 'uid' | 'timestamp'>,
): ImeiRecord | undefined =>
  units.find(
    ({ source, addedAt, givenFor }) =>
      source === 'tradein' && (addedAt === sale.timestamp || (givenFor !== '' && givenFor === sale.uid)),
  )

/** What the cashier is told to give back beside the money. */
export const exchangedUnitBack = ({ model, imei }: ImeiRecord): string =>
  `Exchange wala phone wapas dein: ${model}${imei && ` (${imei})`}`

function storedUnitOf(tx: Tx, sale: Sale): ImeiRecord | undefined {
  // The key is tested first, so that the photos in this collection are never read.
  const rows = tx.query<{ uid: string }>(
    `SELECT uid FROM docs WHERE col = 'imei' AND instr(uid, '_') = 0
      AND (json_extract(data, '$.addedAt') = ? OR json_extract(data, '$.givenFor') = ?)`,
    sale.timestamp,
    sale.uid,
  )
  return exchangedUnitOf(
    rows.map(({ uid }) => getUnit(tx, uid)!),
    sale,
  )
}

/** A part of the goods came back: the phone stays a part of the price of the others, if so much is still paid for them. */
export function keepExchangedUnit(tx: Tx, old: Sale, sale: Sale): void {
  const unit = storedUnitOf(tx, old)
  if (unit && !exceeds(unit.paidCash, sale.amountPaid)) upsertDoc(tx, imeiUnits.write({ givenFor: sale.uid }, unit.uid))
}

/**
 * The customer gets the phone back that he had given for a returned bill, unless it has been sold. So much less money is
 * paid back as it had counted for, its `paidCash`.
 */
export function giveBackExchangedUnit(tx: Tx, sale: Sale): ImeiRecord | undefined {
  const unit = storedUnitOf(tx, sale)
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

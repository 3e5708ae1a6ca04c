import type { Tx } from '../../database/Tx.ts'
import { returnImeiUnits, unitsOfSale } from '../../serials/imeiUnits.ts'
import { sales } from '../sale.ts'
import { returnSale } from '../saleWrites.ts'

/** Takes a whole bill back, its phones and laptops too. False when there is none or it came back before. */
export function returnBill(tx: Tx, saleId: number): boolean {
  if (!returnSale(tx, saleId)) return false
  const sale = tx.get(sales, saleId)!
  const units = sale.uid ? unitsOfSale(tx, sale.uid) : []
  if (units.length > 0) returnImeiUnits(tx, units)
  for (const follow of tx.families.afterReturn) follow(tx, sale)
  return true
}

import type { Tx } from '../../database/Tx.ts'
import { markImeiUnitsSold } from '../../serials/imeiUnits.ts'
import type { BillLine } from '../billLine.ts'
import { nextBillNumber } from '../billNumber.ts'
import { isWalkInName, type Sale } from '../sale.ts'
import { addSale } from '../saleWrites.ts'

interface StoreOptions {
  warrantyDays?: number
  warrantyMonths?: number
  /** sell goods that the stock does not have; else as the shop's setting says */
  negativeStockAllowed?: boolean
}

/** Stores a bill under the next number and hands its chosen phones or laptops over to the buyer. */
export function storeBill(
  tx: Tx,
  bill: Omit<Partial<Sale>, 'billNumber'>,
  lines: readonly BillLine[],
  {
    warrantyDays = 0,
    warrantyMonths = 0,
    negativeStockAllowed = tx.getPreference('allow_negative_stock') === true,
  }: StoreOptions = {},
): Sale {
  const goods = lines.map(({ units: _units, ...item }) => item)
  const sale = addSale(tx, { ...bill, billNumber: nextBillNumber(tx) }, goods, negativeStockAllowed)
  const units = lines.flatMap((line) => (line.units ?? []).map((uid) => ({ uid, price: line.salePrice })))
  if (units.length > 0) {
    markImeiUnitsSold(tx, {
      units,
      saleUid: sale.uid,
      customerName: isWalkInName(sale.customerName) ? '' : sale.customerName,
      phone: sale.customerPhone,
      warrantyDays,
      warrantyMonths,
    })
  }
  return sale
}

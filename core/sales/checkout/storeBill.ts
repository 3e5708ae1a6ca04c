import { upsertDoc } from '../../database/documents/documents.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { markImeiUnitsSold } from '../../serials/imeiUnits.ts'
import { billAddOns, billAddOnsUid, paidByBank } from '../billAddOns.ts'
import { isBankMethod } from '../billFigures.ts'
import type { BillLine } from '../billLine.ts'
import { nextBillNumber } from '../billNumber.ts'
import { isWalkInName, type Sale } from '../sale.ts'
import { addSale } from '../saleWrites.ts'

interface StoreOptions {
  warrantyDays?: number
  warrantyMonths?: number
  /** sell goods that the stock does not have; else as the shop's setting says */
  negativeStockAllowed?: boolean
  /** what is paid now does not go into the drawer */
  byBank?: boolean
  /** the part of it that was paid with a phone */
  paidWithPhone?: number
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
    byBank = false,
    paidWithPhone = 0,
  }: StoreOptions = {},
): Sale {
  const goods = lines.map(({ units: _units, atModelRate: _rate, ...item }) => item)
  const sale = addSale(tx, { ...bill, billNumber: nextBillNumber(tx) }, goods, negativeStockAllowed)
  // a card or online bill is paid there whole, and says so itself
  const inBank = byBank && !isBankMethod(sale.paymentMethod) ? roundMoney(sale.amountPaid - paidWithPhone) : 0
  if (isPositive(inBank))
    upsertDoc(tx, billAddOns.write({ k: 'bx', pays: paidByBank(inBank) }, billAddOnsUid(sale.uid)))
  const units = lines.flatMap(({ units = [], salePrice: price, atModelRate }) =>
    units.map((uid) => ({ uid, price, atModelRate })),
  )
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

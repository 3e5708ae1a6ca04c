import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ImeiRecord } from '#core/serials/imeiRecord.ts'

/** What is owed less without a unit: what was paid for it then pays for others on its bill that are still owed. */
export function owedLess(unit: ImeiRecord, onBill: readonly ImeiRecord[]): number {
  const others = onBill.filter(({ uid }) => uid !== unit.uid)
  const stillOwed = sumOf(others, ({ supplierUdhaar }) => Math.max(supplierUdhaar, 0))
  return roundMoney(unit.supplierUdhaar + Math.min(unit.paidCash, stillOwed))
}

import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { floatError, isDue } from '#core/formats/tolerances.ts'
import type { BooksKind, TradeKind } from '../BooksKind.ts'
import { addRecord, changeRecord, neededRecord } from '../records.ts'
import { landedUnitCost, purchaseTotal, purchaseUnpaid, type TradePurchase } from './purchase.ts'

export type NewPurchase = Pick<TradePurchase, 'lines'> & Partial<TradePurchase>

export function addPurchase(tx: Tx, kind: TradeKind, uid: string, values: NewPurchase): TradePurchase {
  const withTotal = { ...values, total: purchaseTotal({ kiraya: 0, mazdoori: 0, ...values }) }
  if (values.sup) neededRecord(tx, kind.families.suppliers, values.sup, 'Supplier')
  return applyPurchase(tx, kind, addRecord(tx, kind.families.purchases, uid, withTotal))
}

export function changePurchase(tx: Tx, kind: TradeKind, uid: string, changes: Partial<TradePurchase>): TradePurchase {
  const { purchases, suppliers } = kind.families
  const stored = neededRecord(tx, purchases, uid, 'Purchase')
  if (changes.sup && changes.sup !== stored.sup) neededRecord(tx, suppliers, changes.sup, 'Supplier')
  const withTotal = { ...changes, total: purchaseTotal({ ...stored, ...changes }) }
  return applyPurchase(tx, kind, changeRecord(tx, purchases, uid, withTotal, 'Purchase'))
}

/** The items keep the cost and the rates that the purchase gave them. */
export function deletePurchase(tx: Tx, kind: BooksKind, uid: string): void {
  removeDoc(tx, kind.families.purchases, uid)
}

/** Checks a purchase as it is stored, and gives each item the cost and the retail rate of its first line. */
function applyPurchase(tx: Tx, { families, words }: TradeKind, purchase: TradePurchase): TradePurchase {
  if (purchase.lines.length === 0) refuse(`Pehle ${words.item.toLowerCase()} add karein`)
  if (!purchase.sup && isDue(purchaseUnpaid(purchase))) refuse('Baqi ke liye supplier chunein')
  const isNew = (rate: number, stored: number) => rate > 0 && Math.abs(rate - stored) > floatError
  for (const [id, [line]] of Map.groupBy(purchase.lines, (line) => line.item)) {
    const item = liveDoc(tx, families.items, id)
    if (!item) continue
    const cost = roundTo3Decimals(landedUnitCost(purchase, line))
    changeDoc(tx, families.items, id, {
      ...(isNew(cost, item.cost) && { cost }),
      ...(isNew(line.retail ?? 0, item.retail) && { retail: line.retail }),
      ...(!item.sup && { sup: purchase.sup }),
    })
  }
  return purchase
}

import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { withIds } from '#core/database/documents/listItems.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { BooksKind, TradeKind } from '../BooksKind.ts'
import { itemsOf } from '../bills/bill.ts'
import { unitsAfter } from '../items/rates.ts'
import { bringBackParty } from '../parties/bringBackParty.ts'
import { addRecord, changeRecord, neededRecord } from '../records.ts'
import { isOtherPrice, landedUnitCost, type PurchaseLine, purchaseTotal, type TradePurchase } from './purchase.ts'

export type NewPurchase = Pick<TradePurchase, 'lines'> & Partial<TradePurchase>

export function addPurchase(tx: Tx, kind: TradeKind, uid: string, values: NewPurchase): TradePurchase {
  const lines = withIds(tx, values.lines)
  const withTotal = { ...values, lines, total: purchaseTotal({ kiraya: 0, mazdoori: 0, ...values }) }
  if (values.sup) neededRecord(tx, kind.families.suppliers, values.sup, 'Supplier')
  return applyPurchase(tx, kind, addRecord(tx, kind.families.purchases, uid, withTotal))
}

/** A form gives the bill as it has `seen` it. */
export function changePurchase(
  tx: Tx,
  kind: TradeKind,
  uid: string,
  changes: Partial<TradePurchase>,
  seen?: TradePurchase,
): TradePurchase {
  const { purchases, suppliers } = kind.families
  const stored = neededRecord(tx, purchases, uid, 'Purchase')
  refuseOverNewer(stored, changes, seen)
  if (changes.sup && changes.sup !== stored.sup) neededRecord(tx, suppliers, changes.sup, 'Supplier')
  const lines = changes.lines && { lines: withIds(tx, changes.lines, stored.lines) }
  const changed = { ...stored, ...changes }
  const withTotal = { ...changes, ...lines, total: purchaseTotal(changed) }
  const purchase = changeRecord(tx, purchases, uid, withTotal, 'Purchase')
  for (const { sup } of [stored, purchase]) bringBackParty(tx, kind, 'sup', sup)
  return applyPurchase(tx, kind, purchase, stored)
}

/** Its items keep the cost and the rates that it gave them, and what was paid counts no more. */
export function deletePurchase(tx: Tx, kind: BooksKind, uid: string): void {
  const { purchases } = kind.families
  const purchase = removeDoc(tx, purchases, uid)
  if (!purchase) return
  const [party] = purchases.indexes.supplier(purchase as never)
  bringBackParty(tx, kind, kind.supplierSide, party)
}

/**
 * Checks a purchase as it is stored, and gives each item the cost and the retail rate of its first line. A purchase that
 * was changed gives only what the change has made different from `before`: its items may have other prices by now.
 */
function applyPurchase(tx: Tx, kind: TradeKind, purchase: TradePurchase, before?: TradePurchase): TradePurchase {
  const { families, words } = kind
  if (purchase.lines.length === 0) refuse(`Pehle ${words.item.toLowerCase()} add karein`)
  const rest = purchaseTotal(purchase) - purchase.paid
  if (!purchase.sup && isDue(Math.abs(rest))) refuse(`${rest > 0 ? 'Baqi' : 'Advance'} ke liye supplier chunein`)
  for (const uid of new Set(itemsOf(purchase))) {
    const item = liveDoc(tx, families.items, uid)
    if (!item) continue
    const ofItem = (line: PurchaseLine) => line.item === uid
    const [line, known] = [purchase.lines.find(ofItem)!, before?.lines.find(ofItem)]
    const [cost, retail] = [costOn(purchase, line), line.retail ?? 0]
    changeDoc(tx, families.items, uid, {
      ...(isOtherPrice(cost, item.cost, known && costOn(before!, known)) && { cost }),
      ...(isOtherPrice(retail, item.retail, known?.retail) && { retail, units: unitsAfter(kind, item, { retail }) }),
      ...(!item.sup && { sup: purchase.sup }),
    })
  }
  return purchase
}

const costOn = (purchase: TradePurchase, line: PurchaseLine) => roundTo3Decimals(landedUnitCost(purchase, line))

import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { withIds } from '#core/database/documents/listItems.ts'
import { refuseOverNewer, withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { staffAtCounter } from '../staff/staffUser.ts'
import { inventoryItems, purchasePaid, purchaseTotal, type RestaurantPurchase, restaurantPurchases } from './stock.ts'

type Lines = RestaurantPurchase['lines']

type PurchaseDraft = Pick<RestaurantPurchase, 'supplier' | 'paid' | 'note'> & {
  lines: { id?: string; s: string; q: number; r: number }[]
}

const purchaseGone = 'Yeh purchase delete ho chuki hai'

/** The lines that say how much, with the names and units of their items. One that is gone keeps those it had. */
function linesOf(tx: Tx, draft: PurchaseDraft, before: Lines = []): Lines {
  const lines = draft.lines.flatMap(({ id, s, q, r }) => {
    const item = liveDoc(tx, inventoryItems, s)
    const known = item ? { n: item.name, u: item.unit } : before.find((line) => line.s === s)
    return known && q > 0 ? [{ id, s, n: known.n, q, u: known.u, r }] : []
  })
  if (lines.length === 0) refuse('Kam az kam 1 item ki qty likhein')
  return withIds(tx, lines, before)
}

/** The items take the rates of a purchase; of a corrected one only those that were not on it `before`. */
function takeRates(tx: Tx, purchase: RestaurantPurchase, before?: RestaurantPurchase): RestaurantPurchase {
  for (const { s, r } of purchase.lines)
    if (r > 0 && r !== before?.lines.find((line) => line.s === s)?.r) changeDoc(tx, inventoryItems, s, { rate: r })
  return purchase
}

function savePurchase(tx: Tx, uid: string, draft: PurchaseDraft): RestaurantPurchase {
  const { name } = staffAtCounter(tx, 'inventory')
  const lines = linesOf(tx, draft)
  const purchase = { ...draft, lines, total: purchaseTotal({ lines }), createdAt: tx.now, by: name }
  return takeRates(tx, createDoc(tx, restaurantPurchases, purchase, uid))
}

/** The form shows all that was paid, and gives the purchase as it has `seen` it: a payment made since then stays. */
function changePurchase(tx: Tx, uid: string, typed: PurchaseDraft, seen?: RestaurantPurchase): RestaurantPurchase {
  staffAtCounter(tx, 'inventory')
  const stored = liveDoc(tx, restaurantPurchases, uid) ?? refuse(purchaseGone)
  refuseOverNewer<object>(stored, { lines: typed.lines }, seen)
  const { supplier, note } = typed
  const headOf = (purchase: RestaurantPurchase) => ({
    supplier: purchase.supplier,
    note: purchase.note,
    paid: purchasePaid(purchase),
  })
  const head = withNewer({ supplier, note, paid: typed.paid }, headOf(seen ?? stored), headOf(stored))
  const paid = roundMoney(stored.paid + head.paid - purchasePaid(stored))
  const lines = linesOf(tx, typed, stored.lines)
  const changes = { ...head, paid, lines, total: purchaseTotal({ lines }) }
  return takeRates(tx, changeDoc(tx, restaurantPurchases, uid, changes)!, stored)
}

function deletePurchase(tx: Tx, uid: string): void {
  staffAtCounter(tx, 'inventory')
  removeDoc(tx, restaurantPurchases, uid)
}

/** Pays a part of what is due. The form makes the payment's `id` when it opens, so that a double press pays once. */
function payPurchase(tx: Tx, uid: string, amount: number, id: string): RestaurantPurchase {
  staffAtCounter(tx, 'inventory')
  const stored = liveDoc(tx, restaurantPurchases, uid) ?? refuse(purchaseGone)
  if (stored.payments.some((payment) => payment.id === id)) return stored
  if (!(amount > 0)) refuse('Raqam likhein')
  const payments = [...stored.payments, { id, amount, at: tx.now }]
  return changeDoc(tx, restaurantPurchases, uid, { payments })!
}

export const purchaseOperations = { writes: { savePurchase, changePurchase, deletePurchase, payPurchase } }

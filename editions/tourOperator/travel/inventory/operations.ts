/*
 * Stores what changes the inventory: items, buys from suppliers, stock adjustments and deletions.
 * Each operation opens a batch, checks its input against the books, writes its records and ledger
 * lines and ends with an entry in the activity log. The stock is not stored but follows from buys,
 * movements and sales; the average cost is stored with the item and has to be worked out before a
 * buy or its withdrawal alters that stock. Saves, buys and adjustments recognise a repeated
 * request, so a second press adds nothing.
 */
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText, quantityText, seriesText } from '#core/formats/numberText.ts'
import { sameName } from '#core/formats/texts.ts'
import { fallsShort, halfPaisa, isDue } from '#core/formats/tolerances.ts'
import { shopMoney } from '#editions/shared/settings/settingsDocument.ts'
import { findRecord, listAgencyRecords, requireRecord } from '../../access/record.ts'
import { purchasePosting, supplierPurchases, suppliers } from '../../parties/supplier.ts'
import { accounts } from '../../posting/accounts.ts'
import {
  addActivity,
  type Batch,
  deleteWithActivity,
  openBatch,
  openSave,
  type SaveAs,
  stampRecord,
} from '../../posting/batch.ts'
import { postLedgerLine, postRecordLine } from '../../posting/ledgerLine.ts'
import { isRepeated, paymentTarget } from '../../posting/payment.ts'
import { postings } from '../../posting/postings.ts'
import { nextRecordNo } from '../payments/documentNumbers.ts'
import { storeSupplierPayment, withdrawPurchase } from '../payments/supplierPosting.ts'
import {
  averageCostWith,
  type InventoryItem,
  type ItemValues,
  inventoryItems,
  isService,
  itemStock,
  itemUnitCost,
  openingStockReason,
  stockIsLeft,
  stockMovements,
} from './item.ts'

/** Three letters of the category, and the item's running number: "SIM-007". */
function nextItemSku(tx: Tx, category = ''): string {
  // Everything but the letters a to z is dropped first: 'Zamzam & Dates' gives ZAM, and a category
  // without such letters gives ITM. The running number does not depend on the category.
  const letters = category.replace(/[^a-z]/gi, '').slice(0, 3) || 'ITM'
  return seriesText(`${letters.toUpperCase()}-`, nextRecordNo(tx, inventoryItems), 3)
}

/**
 * An item may keep its own name when it is saved again, so its id is passed over; a new item has
 * none to pass.
 */
const isNameTaken = (tx: Tx, name: string, ownId = '') =>
  listAgencyRecords(tx, inventoryItems).some((item) => item.uid !== ownId && sameName(item.name, name))

/** Goods on hand stay in the stock account, so an item that has some cannot go away or become a service. */
function requireNoStock(tx: Tx, item: InventoryItem): void {
  // A stock below 0 does not stop the change, and a service passes without its stock being read.
  if (!isService(item) && itemStock(tx, item) > 0) refuse(stockIsLeft)
}

/**
 * The item has to carry its cost already, since the movement is valued at it and leaves the
 * average as it is. Losing 3 units at 80 posts 240 as stock out; finding 3 posts -240. Opening
 * stock is posted against the opening balance instead, also when that reason is chosen in a later
 * adjustment.
 */
function storeMovement(batch: Batch, item: InventoryItem, qty: number, reason: string, desc: string, as: SaveAs = '') {
  const cost = itemUnitCost(item)
  stampRecord(batch, stockMovements, { item_id: item.uid, qty, reason, cost, date: batch.today }, as)
  const posting =
    reason === openingStockReason ? postings.openingBalance(accounts.stock, qty * cost) : postings.stockOut(-qty * cost)
  postLedgerLine(batch, posting, { desc })
}

/**
 * The average cost and the supplier are left out because they follow from buys and are not typed.
 */
type ItemDraft = Partial<Omit<ItemValues, 'avg_cost' | 'supplier_id'>>

/**
 * Keys that are left out keep their stored values. A typed buy rate is the cost of a service, which has no stock to average
 * over; goods keep their average.
 */
function saveInventoryItem(tx: Tx, values: ItemDraft, as: SaveAs = '', openingQuantity = 0): string {
  const { batch, stored, repeated } = openSave(tx, inventoryItems, as, 'inventory')
  if (repeated) return repeated
  // This merge serves the checks and the choice of cost. The record is stamped with the given
  // values, not with the merged ones.
  const merged = { name: '', kind: 'stock' as const, sale_rate: 0, ...stored, ...values }
  const name = merged.name.trim()
  if (!name) refuse('Naam likhein.')
  // Written as a negation so that NaN is refused as well as 0 and negative rates.
  if (!(merged.sale_rate > 0)) refuse('Sale rate likhein.')
  if (isNameTaken(tx, name, stored?.uid)) refuse('Is naam ka item pehle se hai.')
  // The check looks at the given kind, so a save that leaves the kind out does not ask about
  // stock.
  if (stored && values.kind === 'service') requireNoStock(tx, stored)
  const sku = values.sku?.trim() || stored?.sku || nextItemSku(tx, merged.category)
  // Goods with an average of 80 keep it when 200 is typed; only while the average is 0 does the
  // typed rate become the first one. A service takes the new rate, and if none is given its stored
  // cost remains.
  const avg_cost = isService(merged) ? values.buy_rate : stored?.avg_cost || values.buy_rate
  const item = stampRecord(batch, inventoryItems, { ...values, name, sku, avg_cost }, as)
  // Opening stock is booked only when goods are first saved, so editing an item cannot add it a
  // second time. It comes after stampRecord because the movement needs the item's id and cost.
  if (!stored && !isService(item) && openingQuantity > 0) {
    const desc = `Opening stock: ${name} ×${quantityText(openingQuantity)}`
    storeMovement(batch, item, openingQuantity, openingStockReason, desc)
  }
  addActivity(batch, stored ? 'item_save' : 'item_add', name)
  return item.uid
}

interface StockBuy {
  /** made when the dialog opens, so that a second press buys nothing */
  key?: string
  supplierId: string
  /** empty for a new item */
  itemId: string
  /**
   * The picked fields are required although ItemDraft makes them optional, because both types have
   * to hold.
   */
  item: Pick<ItemValues, 'name' | 'kind' | 'category' | 'unit' | 'low_alert' | 'buy_rate' | 'sale_rate'> & ItemDraft
  quantity: number
  /** today when empty */
  date: string
  paidNow: number
  mode: string
  /** in place of the mode's account */
  account?: string
  note: string
}

function requireSoundBuy(tx: Tx, { itemId, item, quantity, paidNow }: StockBuy): void {
  if (!item.name.trim()) refuse('Item ka naam likhein.')
  if (!(quantity > 0)) refuse('Quantity likhein.')
  if (!(item.buy_rate > 0)) refuse('Buy rate likhein.')
  if (!(item.sale_rate > 0)) refuse('Sale rate likhein.')
  // The total is the quantity times the buy rate: three units at 100 allow 300, so 500 is refused.
  // The comparison goes through isDue, which leaves room for rounding.
  if (isDue(paidNow - quantity * item.buy_rate)) refuse('Diya gaya amount total cost se zyada hai.')
  // Only a new item needs a free name; one chosen by id keeps its stored name, whatever was typed.
  if (!itemId && isNameTaken(tx, item.name)) refuse('Yeh item pehle se list mein hai — upar list se chunein.')
}

/** The item with the buy's rates and its new average cost. */
function storeBoughtItem(batch: Batch, { itemId, item, quantity, supplierId }: StockBuy): InventoryItem {
  const { tx } = batch
  const stored = itemId ? requireRecord(tx, inventoryItems, itemId) : undefined
  if (stored && isService(item)) requireNoStock(tx, stored)
  const hasStock = stored && !isService(item)
  // This must run before the purchase is stored, or the new units would already be part of the
  // stock held. Five at 80 and ten at 100 give 1400 / 15, about 93.33. A service or a new item
  // takes the buy rate as it is.
  const avg_cost = hasStock ? averageCostWith(tx, stored, quantity, item.buy_rate) : item.buy_rate
  // A stored item passes no sku, so the one it has remains.
  const sku = stored ? undefined : nextItemSku(tx, item.category)
  const values = { ...item, name: stored?.name ?? item.name.trim(), sku, avg_cost, supplier_id: supplierId }
  return stampRecord(batch, inventoryItems, values, itemId)
}

/** Gives the item's id. */
function buyStock(tx: Tx, buy: StockBuy): string {
  const batch = openBatch(tx, 'inventory:c')
  // A repeated press ends here with the item id kept in the first purchase, before any check could
  // refuse it, for instance because the new item's name is now taken.
  if (buy.key && isRepeated(batch, supplierPurchases, buy))
    return requireRecord(tx, supplierPurchases, supplierPurchases.keyOf(buy.key)).source_id
  const supplier = findRecord(tx, suppliers, buy.supplierId) ?? refuse('Supplier chunein.')
  requireSoundBuy(tx, buy)
  const item = storeBoughtItem(batch, buy)
  const { name, unit, kind, buy_rate, sale_rate } = item
  const [date, note, quantity] = [buy.date || batch.today, buy.note.trim(), quantityText(buy.quantity)]
  // A service is recorded with a quantity of 0, so it brings nothing into stock and
  // reverseStockBuy can tell it apart later, even if the item has since become goods.
  const values = {
    supplier_id: supplier.uid,
    package_title: name,
    details: `${quantity} ${unit} × ${amountText(buy_rate)}${note && ` — ${note}`}`,
    cost_amount: buy.quantity * buy_rate,
    purchase_date: date,
    source_type: 'inv',
    source_id: item.uid,
    qty: isService(item) ? 0 : buy.quantity,
    rate: buy_rate,
    sale_rate,
    kind,
  } as const
  const purchase = stampRecord(batch, supplierPurchases, values, paymentTarget(supplierPurchases, buy))
  const desc = `Stock buy: ${name} ×${quantity} @ ${amountText(buy_rate)} — ${supplier.name}`
  postRecordLine(batch, purchase.uid, { ...purchasePosting(purchase), desc, dt: date })
  // An amount of half a paisa or less counts as no payment. The payment is a record of its own,
  // apart from the purchase, and bears the same date.
  if (buy.paidNow > halfPaisa) {
    const line = { desc: `Supplier ${supplier.name} ko payment (buy ${name})`, dt: date }
    storeSupplierPayment(
      batch,
      supplier.uid,
      { amount: buy.paidNow, mode: buy.mode, account: buy.account, notes: `Buy: ${name}`, date },
      line,
    )
  }
  addActivity(batch, 'inv_buy', `${supplier.name}: ${name} ×${quantity} = ${shopMoney(batch.tx, purchase.cost_amount)}`)
  return item.uid
}

/** A payment made with the buy stays, and so do the item's rates. */
export function reverseStockBuy(batch: Batch, id: string): void {
  const buy = findRecord(batch.tx, supplierPurchases, id)
  if (buy?.source_type !== 'inv') return
  // what was bought as a service brought nothing into stock
  const item = buy.qty > 0 ? findRecord(batch.tx, inventoryItems, buy.source_id) : undefined
  // Without goods to look at, the stock is set to the quantity bought. The shortage check then
  // passes, nothing is left over, and no average is changed.
  const stock = item && !isService(item) ? itemStock(batch.tx, item) : buy.qty
  // With 7 in stock a buy of 10 cannot be taken back, as some of its goods have already left.
  if (fallsShort(stock, buy.qty))
    refuse(
      `${item?.name}: is buy ka stock bik chuka hai (stock ${quantityText(stock)}). Pehle POS sale return karein ya Stock Adjust karein.`,
    )
  const left = stock - buy.qty
  if (item && !isService(item) && left > 0) {
    // Takes the buy's cost out of the value held: (10 × 90 - 500) / 5 = 80. The floor of 0 applies
    // when the buy cost more than all units are now worth. With nothing left the step is skipped,
    // which avoids a division by 0 and keeps the last average.
    const avg_cost = Math.max(0, (stock * itemUnitCost(item) - buy.cost_amount) / left)
    stampRecord(batch, inventoryItems, { avg_cost }, item.uid)
  }
  // The purchase is withdrawn last, since the stock and average above are worked out with it still
  // counted.
  withdrawPurchase(batch, buy, `stock buy BUY-${buy.no} deleted`)
  addActivity(batch, 'inv_buy_del', `BUY-${buy.no} ${buy.package_title}`)
}

/** A quantity below 0 takes goods out. Whoever may see the inventory may correct its count. */
function adjustStock(tx: Tx, id: string, adjustment: { quantity: number; reason: string; key?: string }): void {
  const batch = openBatch(tx, 'inventory:v')
  if (isRepeated(batch, stockMovements, adjustment)) return
  const { quantity, reason } = adjustment
  // This refuses NaN as well as 0, so an unreadable quantity never reaches the books.
  if (!quantity) refuse('Quantity likhein.')
  const item = requireRecord(tx, inventoryItems, id)
  const change = `${item.name} ${quantity > 0 ? '+' : ''}${quantityText(quantity)}`
  // Stores the movement under the request's key, which is what the check for a repeat looks for
  // next time.
  const as = paymentTarget(stockMovements, adjustment)
  storeMovement(batch, item, quantity, reason, `Stock adjust: ${change} (${reason})`, as)
  addActivity(batch, 'stock_adjust', `${change} ${reason}`)
}

/** Its buys, movements and sales stay as they are. */
function deleteInventoryItem(tx: Tx, id: string): void {
  const batch = openBatch(tx, 'inventory:d')
  // A missing item skips the stock check instead of being refused here.
  const item = findRecord(tx, inventoryItems, id)
  if (item) requireNoStock(tx, item)
  deleteWithActivity(batch, inventoryItems, id, 'item_del')
}

/**
 * These are the operations offered as calls. reverseStockBuy stays outside because it works within
 * a batch that its caller has already opened.
 */
export const inventoryOperations = { writes: { saveInventoryItem, buyStock, adjustStock, deleteInventoryItem } }

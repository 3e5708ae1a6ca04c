import { alphabetical, type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { type DocRow, keyRange, readDocRow } from '#core/database/documents/docQueries.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, liveDocs, removeDoc } from '#core/database/documents/familyDocs.ts'
import { listOf, looseDecimal, looseInteger, looseText, oneOf, optional } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { nearZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type MenuItem, menuItems } from '../dishes/menuItem.ts'
import { type RestaurantOrder, restaurantOrders } from '../orders/order.ts'
import { staffAtCounter } from '../staff/staffUser.ts'

export const stockUnits = ['kg', 'g', 'L', 'ml', 'pcs', 'pack', 'dozen'] as const

/** No balance is stored: `stockBalances` works it out from the last count. */
export const inventoryItems = docFamily(
  'qd_cfg',
  'stock_',
  {
    name: looseText(),
    unit: oneOf(...stockUnits),
    counted: looseDecimal(),
    countedAt: looseInteger(),
    /** when it was last counted by hand, where `counted` is only the balance that a changed recipe found */
    handCountAt: optional(looseInteger()),
    /** the low-stock level; 0 for no alert */
    low: looseDecimal(),
    rate: looseDecimal(),
  },
  { tag: 'stock', order: alphabetical('name'), keptOnRestore: ['counted', 'countedAt', 'handCountAt'] },
)

export type InventoryItem = DocOf<typeof inventoryItems>

export const restaurantPurchases = docFamily(
  'qd_log',
  'pur_',
  {
    supplier: looseText(),
    /** stock item, its name, quantity, unit and rate */
    lines: listOf({ s: looseText(), n: looseText(), q: looseDecimal(), u: looseText(), r: looseDecimal() }),
    total: looseDecimal(),
    paid: looseDecimal(),
    note: looseText(),
    createdAt: looseInteger(),
    by: looseText(),
  },
  { tag: 'pur', order: newestFirst('createdAt'), load: 'history' },
)

export type RestaurantPurchase = DocOf<typeof restaurantPurchases>

export const purchaseDue = ({ total, paid }: RestaurantPurchase): number => Math.max(total - paid, 0)

export const isLowStock = (item: InventoryItem, balance: number): boolean =>
  item.low > 0 && balance <= item.low + nearZero

interface StockRecords {
  items: readonly InventoryItem[]
  dishes: readonly MenuItem[]
  purchases: readonly RestaurantPurchase[]
  paidOrders: readonly RestaurantOrder[]
}

/** By item: its last count, plus what was bought after it, minus the recipes of what was paid for after it. */
export function stockBalances({ items, dishes, purchases, paidOrders }: StockRecords): Map<string, number> {
  const stock = new Map(items.map(({ uid, counted, countedAt }) => [uid, { balance: counted, countedAt }]))
  for (const { lines, createdAt } of purchases)
    for (const { s, q } of lines) {
      const item = stock.get(s)
      if (item && createdAt > item.countedAt) item.balance += q
    }
  const recipes = new Map(
    dishes.map(({ uid, recipe }) => [
      uid,
      recipe.flatMap(({ s, q }) => (stock.has(s) ? [{ item: stock.get(s)!, q }] : [])),
    ]),
  )
  const oldestCount = Math.min(...items.map(({ countedAt }) => countedAt))
  for (const { lines, paidAt } of paidOrders) {
    if (paidAt <= oldestCount) continue
    for (const line of lines)
      for (const { item, q } of recipes.get(line.m) ?? []) if (paidAt > item.countedAt) item.balance -= q * line.q
  }
  return new Map([...stock].map(([uid, { balance }]) => [uid, balance]))
}

let latest: { sources: unknown[]; balances: Map<string, number> } | undefined

/** The balances on the page, worked out again only when they may have changed. None while the history is being read. */
export function currentBalances({ docs }: ShopController): Map<string, number> | undefined {
  if (!docs.loaded(restaurantOrders, restaurantPurchases)) return undefined
  const [items, dishes, purchases] = [docs.of(inventoryItems), docs.of(menuItems), docs.of(restaurantPurchases)]
  const paidOrders = docs.of(restaurantOrders).where('status', 'paid')
  const sources = [items, dishes, purchases, paidOrders]
  if (!latest?.sources.every((source, at) => source === sources[at])) {
    const balances = stockBalances({ items: items.rows, dishes: dishes.rows, purchases: purchases.rows, paidOrders })
    latest = { sources, balances }
  }
  return latest.balances
}

/** A `counted` quantity is a new count, taken now. */
function saveInventoryItem(tx: Tx, uid: string, values: Partial<InventoryItem>, isNew = false): void {
  staffAtCounter(tx, 'inventory')
  const item = values.counted === undefined ? values : { ...values, countedAt: tx.now, handCountAt: tx.now }
  if (isNew) createDoc(tx, inventoryItems, item, uid)
  else if (!changeDoc(tx, inventoryItems, uid, item)) refuse('Yeh stock item delete ho chuka hai')
}

function deleteInventoryItem(tx: Tx, uid: string): void {
  staffAtCounter(tx, 'inventory')
  removeDoc(tx, inventoryItems, uid)
}

/** The balances of these items as they are now become their counts, because a recipe is about to change. */
export function keepBalances(tx: Tx, itemIds: readonly string[]): void {
  const items = itemIds.flatMap((uid) => liveDoc(tx, inventoryItems, uid) ?? [])
  if (items.length === 0) return
  const [rows, ...range] = keyRange(restaurantOrders.collection, restaurantOrders.prefix)
  const sincePaid = `SELECT * ${rows} AND iif(json_valid(data), json_extract(data, '$.paidAt'), 0) > ?`
  const paidOrders = tx
    .query<DocRow>(sincePaid, ...range, Math.min(...items.map(({ countedAt }) => countedAt)))
    .map((row) => restaurantOrders.read(readDocRow(row)))
    .filter(({ status }) => status === 'paid')
  const [dishes, purchases] = [liveDocs(tx, menuItems), liveDocs(tx, restaurantPurchases)]
  const balances = stockBalances({ items, dishes, purchases, paidOrders })
  for (const { uid, countedAt, handCountAt } of items) {
    const kept = { counted: balances.get(uid)!, countedAt: tx.now, handCountAt: handCountAt ?? countedAt }
    changeDoc(tx, inventoryItems, uid, kept)
  }
}

export const stockOperations = { writes: { saveInventoryItem, deleteInventoryItem } }

export const stockChoices = (items: readonly InventoryItem[]) =>
  items.map(({ uid, name, unit }) => ({ value: uid, label: `${name} (${unit})` }))

import { alphabetical, type DocFamily, type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { changeDoc, createDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import { listOf, listWithIds, looseDecimal, looseInteger, looseText, oneOf } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isDue, nearZero } from '#core/formats/tolerances.ts'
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
    /** the low-stock level; 0 for no alert */
    low: looseDecimal(),
    rate: looseDecimal(),
  },
  { tag: 'stock', order: alphabetical('name'), keptOnRestore: ['counted', 'countedAt'] },
)

export type InventoryItem = DocOf<typeof inventoryItems>

export const restaurantPurchases = docFamily(
  'qd_log',
  'pur_',
  {
    supplier: looseText(),
    /** stock item, its name, quantity, unit and rate */
    lines: listWithIds({ s: looseText(), n: looseText(), q: looseDecimal(), u: looseText(), r: looseDecimal() }),
    /** for other readers; here it is `purchaseTotal` */
    total: looseDecimal(),
    /** what the form says was paid; what was paid later stands beside it */
    paid: looseDecimal(),
    payments: listOf({ id: looseText(), amount: looseDecimal(), at: looseInteger() }),
    note: looseText(),
    createdAt: looseInteger(),
    by: looseText(),
  },
  {
    tag: 'pur',
    order: newestFirst('createdAt'),
    load: 'history',
    onRestore: 'keep',
  },
)

export type RestaurantPurchase = DocOf<typeof restaurantPurchases>

export const purchaseTotal = ({ lines }: Pick<RestaurantPurchase, 'lines'>): number =>
  roundMoney(sumOf(lines, ({ q, r }) => q * r))

export const purchasePaid = ({ paid, payments }: RestaurantPurchase): number =>
  roundMoney(paid + sumOf(payments, ({ amount }) => amount))

/** Nobody pays the paisas of 1.25 kg. */
export function purchaseDue(purchase: RestaurantPurchase): number {
  const due = roundMoney(purchaseTotal(purchase) - purchasePaid(purchase))
  return isDue(due) ? due : 0
}

export const isLowStock = (item: InventoryItem, balance: number): boolean =>
  item.low > 0 && balance <= item.low + nearZero

interface StockMoves {
  dishes: readonly MenuItem[]
  purchases: readonly RestaurantPurchase[]
  orders: readonly RestaurantOrder[]
}

/** By item: its last count, what was bought after it, and less the recipes of what was paid for after it. */
export function stockBalances(
  items: readonly InventoryItem[],
  { dishes, purchases, orders }: StockMoves,
): Map<string, number> {
  const counts = new Map(items.map((item) => [item.uid, item]))
  const balances = new Map(items.map(({ uid, counted }) => [uid, counted]))
  const move = (s: string, quantity: number, at: number) => {
    const count = counts.get(s)
    if (count && at > count.countedAt) balances.set(s, balances.get(s)! + quantity)
  }
  for (const { lines, createdAt } of purchases) for (const { s, q } of lines) move(s, q, createdAt)

  const recipes = new Map(dishes.map(({ uid, recipe }) => [uid, recipe]))
  const start = Math.min(...items.map(({ countedAt }) => countedAt))
  for (const { status, paidAt, lines } of orders) {
    if (status !== 'paid' || paidAt <= start) continue
    for (const { m, q, usedAt = paidAt } of lines)
      for (const row of recipes.get(m) ?? []) move(row.s, -row.q * q, usedAt)
  }
  return balances
}

const movesOf = ({ docs }: ShopController, orders: readonly RestaurantOrder[]): StockMoves => ({
  dishes: docs.of(menuItems).rows,
  purchases: docs.of(restaurantPurchases).rows,
  orders,
})

let latest: { sources: unknown[]; balances: Map<string, number> } | undefined

/** The balances on the page, worked out again only when they may have changed. None while the history is being read. */
export function currentBalances(shop: ShopController): Map<string, number> | undefined {
  const { docs } = shop
  if (!docs.loaded(restaurantOrders, restaurantPurchases)) return undefined
  const paidOrders = docs.of(restaurantOrders).where('status', 'paid')
  const families = [inventoryItems, menuItems, restaurantPurchases] as DocFamily[]
  const sources = [...families.map((family) => docs.of(family)), paidOrders]
  if (!latest?.sources.every((source, at) => source === sources[at]))
    latest = { sources, balances: stockBalances(docs.of(inventoryItems).rows, movesOf(shop, paidOrders)) }
  return latest.balances
}

/** A `counted` quantity is a new count, taken now. */
function saveInventoryItem(tx: Tx, uid: string, values: Partial<InventoryItem>, isNew = false): void {
  staffAtCounter(tx, 'inventory')
  const item = values.counted === undefined ? values : { ...values, countedAt: tx.now }
  if (isNew) return void createDoc(tx, inventoryItems, item, uid)
  if (!changeDoc(tx, inventoryItems, uid, item)) refuse('Yeh stock item delete ho chuka hai')
}

function deleteInventoryItem(tx: Tx, uid: string): void {
  staffAtCounter(tx, 'inventory')
  removeDoc(tx, inventoryItems, uid)
}

export const stockOperations = { writes: { saveInventoryItem, deleteInventoryItem } }

export const stockChoices = (items: readonly { uid: string; name: string; unit: string }[]) =>
  items.map(({ uid, name, unit }) => ({ value: uid, label: `${name} (${unit})` }))

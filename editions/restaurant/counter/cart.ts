import { systemSource, timedKey } from '#core/database/source.ts'
import { changeShared, sharedValue } from '#kit/sharedValue.ts'
import { type MenuItem, menuItemSeparatePrice } from '../dishes/menuItem.ts'
import type { OrderLine, OrderType, RestaurantOrder } from '../orders/order.ts'
import type { DiningTable } from '../tables/table.ts'

export interface OrderCart
  extends Pick<RestaurantOrder, 'type' | 'table' | 'tableName' | 'customer' | 'phone' | 'address' | 'note' | 'lines'> {
  /** becomes the id of what this cart sends, so a second press sends nothing */
  key: string
  /** the open order that gets the lines as its next round; empty for a new order */
  attached: string
  /** the line that was added to last */
  latest: string
}

const newKey = () => timedKey('t', Date.now(), systemSource.newUid())
const newLineId = () => systemSource.newUid().slice(0, 10)

const emptyCart = (type: OrderType): OrderCart => ({
  key: newKey(),
  attached: '',
  latest: '',
  type,
  table: '',
  tableName: '',
  customer: '',
  phone: '',
  address: '',
  note: '',
  lines: [],
})

/** One for the whole page: it is kept while the user looks at other sections. */
export const orderCart = sharedValue(emptyCart('dine'))

export const changeCart = (change: Partial<OrderCart>): void => changeShared(orderCart, change)

/**
 * The type stays, since a counter mostly takes orders of one type. What was added while the lines `taken` were being sent is
 * the next order's.
 */
export function clearCart(taken = orderCart.get().lines): void {
  const { type, lines } = orderCart.get()
  const since = lines.flatMap((line) => {
    const before = taken.find(({ id }) => id === line.id)
    const q = line.q - (before?.q ?? 0)
    return q > 0 ? [before ? { ...line, id: newLineId(), q } : line] : []
  })
  orderCart.set({ ...emptyCart(type), lines: since, latest: since.at(-1)?.id ?? '' })
}

export const attachCart = ({ uid, type, table, tableName, customer, phone, address }: RestaurantOrder): void =>
  changeCart({ attached: uid, type, table, tableName, customer, phone, address })

/** The lines stay for a new order; the bill's table and customer do not. */
export function detachCart(): void {
  const { type, lines, latest, attached } = orderCart.get()
  if (attached) orderCart.set({ ...emptyCart(type), lines, latest })
}

/** The bill, the table or the kind of order that the dishes are for; none while a table is still to be chosen. */
const placeOf = ({ attached, type, table }: OrderCart): string => attached || (type === 'dine' ? table : type)

/**
 * Gives a bill more from the `counter`. What is being put together for others waits meanwhile, and then takes the place of what
 * was not sent.
 */
export async function addToBill(
  order: RestaurantOrder,
  counter: (othersWait: boolean) => Promise<unknown>,
): Promise<void> {
  const before = orderCart.get()
  const othersWait = before.lines.length > 0 && ![order.uid, order.table, ''].includes(placeOf(before))
  if (othersWait) clearCart()
  attachCart(order)
  await counter(othersWait)
  // The next order must not land on this bill because the user went back without adding anything.
  const { lines, attached } = orderCart.get()
  if (othersWait || (attached === order.uid && lines === before.lines)) orderCart.set(before)
  else if (lines.length === 0) detachCart()
}

export function seatCart({ uid, name }: DiningTable): void {
  detachCart()
  changeCart({ type: 'dine', table: uid, tableName: name })
}

/** The same dish in the same size, at the same price and with the same note, joins its line. */
export function addToCart(added: Omit<OrderLine, 'id' | 'r'>): void {
  const { lines } = orderCart.get()
  const same = lines.find((line) =>
    (['m', 'n', 's', 'p', 'note', 'st'] as const).every((key) => line[key] === added[key]),
  )
  const latest = same?.id ?? newLineId()
  if (same) changeCartLine(latest, { q: same.q + added.q })
  else changeCart({ lines: [...lines, { ...added, id: latest, r: 1 }] })
  changeCart({ latest })
}

export function addDishToCart(item: MenuItem, size = '', q = 1, note = ''): void {
  const { p, c } = menuItemSeparatePrice(item, size)
  addToCart({ m: item.uid, n: item.name, s: size, p, c, q, note, st: item.station })
}

/** A quantity of 0 removes the line. */
export function changeCartLine(id: string, change: Partial<OrderLine>): void {
  const lines = orderCart.get().lines.map((line) => (line.id === id ? { ...line, ...change } : line))
  changeCart({ lines: lines.filter(({ q }) => q > 0) })
}

import type { Fields } from '#core/database/documents/collections.ts'
import { asMap, looseInteger, looseText } from '#core/database/field.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { textOf } from '#hub/api/apiRequest.ts'
import { readBudget } from '#hub/api/requestLimits.ts'
import type { HubStore } from '#hub/store/HubStore.ts'
import { readDocument } from '#hub/store/storedDocuments.ts'
import { type Restaurant, readByPrefix } from './guestMenu.ts'

const mostLines = 40
const mostQuantity = 50

/** The guest's phone makes a random key for each order. Only who knows it can ask about that order. */
export const isOrderKey = (key: string): boolean => /^[0-9a-f]{32}$/.test(key)

/** Guests' words end on slips and screens: one line of a bounded length, that turns no other words round. */
const shortText = (value: unknown, most: number) =>
  [
    ...textOf(value)
      .toWellFormed()
      .replace(/[\p{Cc}\s\u202a-\u202e\u2066-\u2069]+/gu, ' ')
      .trim(),
  ]
    .slice(0, most)
    .join('')

/** Name, price and station come from the stored menu; the request only says which dish and how many. */
function pricedLine({ dishes }: Restaurant, sent: unknown) {
  const { m, s, q, note } = asMap(sent)
  const dish = dishes.get(textOf(m))
  if (!dish) throw new ApiError(409, 'unknown_dish', 'Ek item ab menu mein nahi hai. Order dobara dekh lein.')
  const size = dish.sizes.length > 0 ? dish.sizes.find(({ n }) => n === s) : { n: '', p: dish.price }
  if (!size) throw new ApiError(409, 'unknown_dish', `${dish.name} ka yeh size ab nahi hai. Order dobara dekh lein.`)
  if (typeof q !== 'number' || !Number.isInteger(q) || q < 1 || q > mostQuantity)
    throw new ApiError(400, 'bad_quantity', `Qty 1 se ${mostQuantity} tak ho sakti hai.`)
  return { m: dish.id, n: dish.name, s: size.n, p: size.p, q, note: shortText(note, 80), st: dish.station }
}

/** The document of a guest's order, as the restaurant's devices read it. */
export function orderDocument(restaurant: Restaurant, table: string, body: Fields, now: number): Fields {
  if (!Array.isArray(body.lines) || body.lines.length === 0 || body.lines.length > mostLines)
    throw new ApiError(400, 'bad_lines', `Ek order mein 1 se ${mostLines} items ho sakte hain.`)
  const lines = body.lines.map((line) => pricedLine(restaurant, line))
  const total = lines.reduce((sum, { p, q }) => sum + p * q, 0)
  // The page may have been open since before a price was changed.
  if (typeof body.total === 'number' && body.total !== total)
    throw new ApiError(409, 'other_prices', 'Qeemat badal gayi hai. Naya total dekh kar dobara bhejein.')
  return {
    k: 'qr',
    table,
    tableName: restaurant.tables.get(table),
    lines,
    total,
    customer: shortText(body.customer, 40),
    note: shortText(body.note, 200),
    status: 'pending',
    createdAt: now,
    updatedAt: now,
  }
}

const hour = 3_600_000

/** How the guest's own orders stand, and what the staff have written to this table or to all. */
export function guestStatus(store: HubStore, table: string, keys: string[], now: number) {
  const budget = readBudget()
  const stored = (id: string) => readDocument(store, 'qd_ord', id, budget).data ?? {}
  const orders = keys
    .filter(isOrderKey)
    .slice(-10)
    .flatMap((key) => {
      const order = stored(`qr_${key}`)
      if (order.table !== table || order.deleted) return []
      if (order.status !== 'punched') return [{ key, state: textOf(order.status), reason: textOf(order.reason) }]
      // Punching gives the kitchen ticket the order's key. Cancelling a bill marks its tickets as served too.
      const bill = stored(textOf(order.order))
      const ticket = stored(`kot_${key}`)
      const isStruckOff = Array.isArray(ticket.lines) && ticket.lines.length === 0
      const isCancelled = isStruckOff || (bill.status === 'cancelled' && !bill.mergedInto)
      // Without a kitchen display a ticket is stored as served at once, and nobody knows where the food is.
      const state = ticket.servedAt === ticket.createdAt ? 'new' : textOf(ticket.status) || 'new'
      return [{ key, state: isCancelled ? 'cancelled' : state, reason: '' }]
    })
  const messages = readByPrefix(store, 'qd_ord', 'note_', 60, budget)
    .map(([, note]) => ({
      target: note.target,
      // as long as the restaurant can type it
      text: looseText().read(note.text).slice(0, 300),
      at: looseInteger().read(note.createdAt),
    }))
    // What was written to a table is soon of no concern to the next guests there.
    .filter(({ target, at }) => (target === 'all' ? now - at < 3 * hour : target === table && now - at < hour / 2))
    .slice(0, 5)
    .map(({ text, at }) => ({ text, at }))
  return { ok: true, orders, messages }
}

export type GuestStatus = ReturnType<typeof guestStatus>

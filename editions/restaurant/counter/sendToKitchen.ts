import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { restaurantCalls } from '../calls.ts'
import { billClosed, type SentRound } from '../orders/operations.ts'
import { printKot } from '../papers/slipChoosers.tsx'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { diningTables } from '../tables/table.ts'
import { changeCart, clearCart, type OrderCart, orderCart } from './cart.ts'
import { askDeliveryDetails } from './cartDialogs.tsx'
import { pickCartTable } from './pickCartTable.tsx'

export interface Sent extends SentRound {
  /** what the user is told */
  text: string
}

let isSending = false

/** Sends the cart as a new order, or as the next round of its bill. None when nothing was sent. */
export async function sendToKitchen(shop: ShopController, printsTicket: boolean): Promise<Sent | undefined> {
  if (isSending || orderCart.get().lines.length === 0) return undefined
  isSending = true
  try {
    if (!(await hasDestination(shop))) return undefined
    const { autoPrintKot, kitchen } = restaurantSettingsOf(shop)
    const isPrinted = printsTicket || autoPrintKot
    const cart = orderCart.get()
    const sent = await sendCart(shop, cart, isPrinted || kitchen)
    clearCart(cart.lines)
    if (sent.ticket && isPrinted) void printKot(shop, sent.ticket)
    return sent
  } finally {
    isSending = false
  }
}

/** Asks for the table or the address where the order still lacks it. */
async function hasDestination(shop: ShopController): Promise<boolean> {
  const lacksTable = () => {
    const { attached, type, table } = orderCart.get()
    return !attached && type === 'dine' && !table && shop.docs.of(diningTables).rows.length > 0
  }
  if (lacksTable()) await pickCartTable()
  if (lacksTable()) return false
  const { attached, type, phone, address } = orderCart.get()
  return !attached && type === 'delivery' && !(phone && address) ? askDeliveryDetails() : true
}

/** Without the kitchen display only a printed ticket `reachesKitchen`. */
async function sendCart(
  shop: ShopController,
  { key, attached, latest, ...cart }: OrderCart,
  reachesKitchen: boolean,
): Promise<Sent> {
  const calls = restaurantCalls(shop)
  const note = cart.note.trim()
  if (!attached) {
    // what was typed before the order became one of another type
    const left = {
      ...(cart.type !== 'dine' && { table: '', tableName: '' }),
      ...(cart.type !== 'delivery' && { customer: '', phone: '', address: '' }),
    }
    const sent = accepted(await calls.createOrder(key, { ...cart, ...left, note, src: 'pos' }))
    return { ...sent, text: `Order #${sent.order.no} ${reachesKitchen ? 'kitchen ko bhej diya' : 'save ho gaya'}` }
  }
  const answer = await calls.addOrderRound(key, attached, cart.lines, note)
  // the guests may have paid before they ordered more: what is typed is a new order at their table
  if (refusalOf(answer) === billClosed) changeCart({ attached: '' })
  const sent = accepted(answer)
  const { no, rounds } = sent.order
  return {
    ...sent,
    text: `Bill #${no} mein items add ho gaye (Round ${rounds})${reachesKitchen ? ' – kitchen ko chale gaye' : ''}`,
  }
}

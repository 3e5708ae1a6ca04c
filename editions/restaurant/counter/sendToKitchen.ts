import { hasOtherTills } from '#core/database/documents/numberMark.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { requestSync } from '#core/sync/runs/sync.ts'
import { missesOthers } from '#core/sync/runs/syncStatus.ts'
import { dismissNotice, notice, warn } from '#kit/overlays/notice.ts'
import { restaurantCalls } from '../calls.ts'
import { billClosed, type SentRound } from '../orders/operations.ts'
import { orderAtTable } from '../orders/order.ts'
import { openOrders } from '../orders/orderLists.ts'
import { printKot } from '../papers/slipChoosers.tsx'
import { restaurantSettingsOf } from '../settings/settings.ts'
import { diningTables } from '../tables/table.ts'
import { attachCart, clearCart, type OrderCart, orderCart } from './cart.ts'
import { askDeliveryDetails } from './cartDialogs.tsx'
import { joinsBill, pickCartTable } from './pickCartTable.tsx'

export interface Sent extends SentRound {
  /** what the user is told while the kitchen may not know of it, and once it does */
  saved: string
  text: string
  /** the kitchen's display may be another device, and learns of it in the next exchange */
  needsSync: boolean
}

export const missedText = ({ saved }: Sent): string => `${saved}, lekin abhi sirf isi device par: WiFi dekhein`

let isSending = false

/** Sends the cart as a new order, or as the next round of its bill. None when nothing was sent. */
export async function sendToKitchen(shop: ShopController, printsTicket: boolean): Promise<Sent | undefined> {
  if (isSending || orderCart.get().lines.length === 0) return undefined
  isSending = true
  try {
    if (!(await hasDestination(shop))) return undefined
    const cart = orderCart.get()
    const sent = await sendCart(shop, cart)
    clearCart(cart.lines)
    return tellKitchen(shop, sent, printsTicket)
  } finally {
    isSending = false
  }
}

/** Prints the ticket of what was stored, or leaves it to the kitchen's display. */
export function tellKitchen(shop: ShopController, sent: Omit<Sent, 'needsSync'>, printsTicket = false): Sent {
  const { autoPrintKot, kitchen } = restaurantSettingsOf(shop)
  const isPrinted = printsTicket || autoPrintKot
  if (sent.ticket && isPrinted) void printKot(shop, sent.ticket)
  // without the kitchen display only a printed ticket reaches it
  const text = isPrinted || kitchen ? sent.text : sent.saved
  return { ...sent, text, needsSync: kitchen && !isPrinted && hasOtherTills(shop) }
}

/** Says whether the kitchen knows of it. */
export async function noticeSent(shop: ShopController, sent: Sent): Promise<void> {
  if (sent.needsSync) await requestSync(shop, { pull: true })
  if (!sent.needsSync || !missesOthers(shop)) return notice(sent.text)
  const missed = warn(missedText(sent))
  void shop.until(() => !missesOthers(shop)).then(() => dismissNotice(missed))
}

/** Asks for the table or the address where the order still lacks it, and whether it joins a bill that was opened there since. */
async function hasDestination(shop: ShopController): Promise<boolean> {
  const lacksTable = () => {
    const { attached, type, table } = orderCart.get()
    return !attached && type === 'dine' && !table && shop.docs.of(diningTables).rows.length > 0
  }
  if (lacksTable()) await pickCartTable()
  if (lacksTable()) return false
  const { attached, type, phone, address, table, tableName } = orderCart.get()
  const order = !attached && type === 'dine' ? orderAtTable(openOrders(shop), table) : undefined
  if (order) {
    if (!(await joinsBill({ name: tableName }, order))) return false
    attachCart(order)
  }
  return !attached && type === 'delivery' && !(phone && address) ? askDeliveryDetails() : true
}

async function sendCart(
  shop: ShopController,
  { key, attached, latest, ...cart }: OrderCart,
): Promise<Omit<Sent, 'needsSync'>> {
  const calls = restaurantCalls(shop)
  const note = cart.note.trim()
  if (!attached) {
    // what was typed before the order became one of another type
    const left = {
      ...(cart.type !== 'dine' && { table: '', tableName: '' }),
      ...(cart.type !== 'delivery' && { customer: '', phone: '', address: '' }),
    }
    const sent = accepted(await calls.createOrder(key, { ...cart, ...left, note, src: 'pos' }))
    const name = `Order #${sent.order.no}`
    return { ...sent, saved: `${name} save ho gaya`, text: `${name} kitchen ko bhej diya` }
  }
  const answer = await calls.addOrderRound(key, attached, cart.lines, note)
  if (refusalOf(answer) === billClosed) clearCart()
  const sent = accepted(answer)
  const { no, rounds } = sent.order
  const saved = `Bill #${no} mein items add ho gaye (Round ${rounds})`
  return { ...sent, saved, text: `${saved} – kitchen ko chale gaye` }
}

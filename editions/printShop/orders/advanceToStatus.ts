import { accepted } from '#core/database/refusal.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import type { PrintOrder } from './order.ts'
import { isBeingMade, type OrderStatus } from './status.ts'

function readyMessage(khata: PrintKhata, order: PrintOrder): string {
  const values: Record<string, string> = {
    name: khata.customerName(order.cust),
    inv: khata.label(order),
    baqi: money(khata.openAmount(order)),
    shop: khata.letterhead.shopName,
  }
  return khata.settings.waMsg.replace(/\{(name|inv|baqi|shop)\}/g, (_, key: string) => values[key])
}

export const sendReadyMessage = (khata: PrintKhata, order: PrintOrder): boolean =>
  openWhatsAppChat(khata.customerPhone(order.cust), readyMessage(khata, order))

const doubleClickMilliseconds = 400
let lastStepAt = Number.NEGATIVE_INFINITY

/** Moves a job, and offers to tell the customer when it has become ready. */
export async function advanceToStatus(khata: PrintKhata, before: PrintOrder, status: OrderStatus): Promise<void> {
  // After a step another job, or the next step, lies under the pointer: a double click must not take that one too.
  if (status === before.status || performance.now() - lastStepAt < doubleClickMilliseconds) return
  lastStepAt = performance.now()
  const order = accepted(await khata.db.moveOrder(before.uid, before.status, status))
  const isNews = status === 'ready' && isBeingMade(before.status)
  if (!isNews || !khata.settings.waReady || !khata.customerPhone(order.cust)) return
  const text = '"Order tayyar hai" WhatsApp message bhejein?'
  if (await confirm({ title: 'Customer ko batayein?', text, no: 'Nahi', yes: 'WhatsApp' }))
    sendReadyMessage(khata, order)
}

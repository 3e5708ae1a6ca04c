import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc } from '#core/database/documents/familyDocs.ts'
import { listOf, looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { menuItemSeparatePrice, menuItems } from '../dishes/menuItem.ts'
import { addOrderRound, createOrder, type SentRound, storedOpenOrders } from '../orders/operations.ts'
import { orderAtTable, orderLineFields } from '../orders/order.ts'
import { staffAtCounter } from '../staff/staffUser.ts'
import { diningTables } from '../tables/table.ts'

const sentLines = listOf({ ...orderLineFields, p: looseDecimal(-1), q: looseDecimal() })

/** What a guest sent from a table. The server writes it (`server/guests/`); staff only decide about it. */
export const qrTableOrders = docFamily(
  'qd_ord',
  'qr_',
  {
    table: looseText(),
    tableName: looseText(),
    // A line without a real quantity and price could lower the bill.
    lines: {
      read: (value: unknown) => sentLines.read(value).filter(({ p, q }) => Number.isInteger(q) && q >= 1 && p >= 0),
    },
    customer: looseText(),
    note: looseText(),
    /** "pending", "punched" or "rejected" */
    status: looseText('pending'),
    reason: looseText(),
    order: looseText(),
    by: looseText(),
    createdAt: looseInteger(),
  },
  { order: newestFirst('createdAt') },
)

export type QrTableOrder = DocOf<typeof qrTableOrders>

/** A message to the guests' page of one table, or of "all". */
export const customerMessages = docFamily(
  'qd_ord',
  'note_',
  { target: looseText(), targetName: looseText(), text: looseText(), createdAt: looseInteger(), by: looseText() },
  { tag: 'note', order: newestFirst('createdAt') },
)

function pendingOrder(tx: Tx, uid: string): QrTableOrder {
  const sent = liveDoc(tx, qrTableOrders, uid)
  return sent?.status === 'pending' ? sent : refuse('Yeh order pehle hi punch ya reject ho chuka hai')
}

/**
 * The ids of order, ticket and lines come from the guest's order, so two devices that punch it at the same time write
 * the same documents. The guest's page finds its ticket by that id too.
 */
function punchQrOrder(tx: Tx, uid: string): SentRound {
  const { name } = staffAtCounter(tx, 'qr_orders')
  const { table, tableName, customer, note, lines: sent } = pendingOrder(tx, uid)
  const key = uid.slice(qrTableOrders.prefix.length)
  const lines = sent.map((line, at) => {
    const item = liveDoc(tx, menuItems, line.m)
    return {
      ...line,
      id: `${key}-${at}`,
      c: item ? menuItemSeparatePrice(item, line.s).c : 0,
      st: item?.station ?? line.st,
    }
  })
  const running = orderAtTable(storedOpenOrders(tx), table)
  const round = running
    ? addOrderRound(tx, key, running.uid, lines, note)
    : createOrder(tx, key, { type: 'dine', table, tableName, customer, note, src: 'qr', lines })
  changeDoc(tx, qrTableOrders, uid, { status: 'punched', order: round.order.uid, by: name })
  return round
}

function rejectQrOrder(tx: Tx, uid: string, reason: string): void {
  const { name } = staffAtCounter(tx, 'qr_orders')
  pendingOrder(tx, uid)
  changeDoc(tx, qrTableOrders, uid, { status: 'rejected', reason: reason.trim() || 'Reject', by: name })
}

/** Answers the name of whom it went to. */
function sendCustomerMessage(tx: Tx, uid: string, target: string, text: string): string {
  const { name } = staffAtCounter(tx, 'qr_orders')
  const targetName = target === 'all' ? 'Sab tables' : (liveDoc(tx, diningTables, target)?.name ?? '')
  const message = { target, targetName, text: text.trim() || refuse('Message likhein'), createdAt: tx.now, by: name }
  createDoc(tx, customerMessages, message, uid)
  return targetName
}

export const qrOperations = { writes: { punchQrOrder, rejectQrOrder, sendCustomerMessage } }

import { deleteDoc, liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type BackupDoc, restoreDocs } from '#editions/shared/backup/backupDocs.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { openSession, requireOwner } from '#editions/shared/staff/staff.ts'
import { isActiveTicket, type KitchenTicket, kitchenTickets } from '../kitchen/ticket.ts'
import { restaurantOrders } from '../orders/order.ts'
import { customerMessages, qrTableOrders } from '../qr/qrOrder.ts'
import { requireOwnerPin, restaurantStaff, staffAtCounter } from '../staff/staffUser.ts'
import { type RestaurantSettings, restaurantSettings, restaurantSettingsOf } from './settings.ts'

const saveRestaurantSettings = (tx: Tx, changes: Partial<RestaurantSettings>): void => {
  requireOwner(tx, restaurantStaff)
  upsertDoc(tx, restaurantSettings.write(changes))
  if ('adminPin' in changes) requireOwnerPin(tx)
}

const qrKeyLetters = 'ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789'

function newQrKey(): string {
  // Bytes above the last whole multiple of the alphabet are dropped, so that no letter is more likely than another.
  const limit = 256 - (256 % qrKeyLetters.length)
  let key = ''
  while (key.length < 20) {
    const [byte] = crypto.getRandomValues(new Uint8Array(1))
    if (byte < limit) key += qrKeyLetters[byte % qrKeyLetters.length]
  }
  return key
}

/** Makes the key of the table cards unless there is one, and keeps the name that guests see up to date. */
function ensureQrKey(tx: Tx, name: string): void {
  staffAtCounter(tx)
  const { qrKey, shop, cats } = restaurantSettingsOf(tx)
  // The guests' page orders its menu by the stored categories, and knows no default ones.
  const changes = { ...(!qrKey && { qrKey: newQrKey(), cats }), ...(name && name !== shop && { shop: name }) }
  if (Object.keys(changes).length > 0) upsertDoc(tx, restaurantSettings.write(changes))
}

/** Every printed card stops working. */
const renewQrKey = (tx: Tx): void => saveRestaurantSettings(tx, { qrKey: newQrKey() })

const mostPurged = 200

/** Tickets, guests' orders and messages are of no use after a few days. Orders stay for ever. */
function purgeOldDocuments(tx: Tx): number {
  requireOwner(tx, restaurantStaff)
  const olderThan = (days: number) => (doc: { createdAt: number }) => tx.now - doc.createdAt > days * dayLength
  const tickets = liveDocs(tx, kitchenTickets)
  // Where nobody uses the display, paid tickets would pile up on it.
  const isLeft = (ticket: KitchenTicket) =>
    isActiveTicket(ticket) && liveDoc(tx, restaurantOrders, ticket.order)?.status !== 'open'
  const old = [
    ...tickets.filter((ticket) => !isActiveTicket(ticket)).filter(olderThan(2)),
    ...tickets.filter(olderThan(0.5)).filter(isLeft),
    ...tickets.filter(isActiveTicket).filter(olderThan(3)),
    ...liveDocs(tx, qrTableOrders).filter(olderThan(7)),
    ...liveDocs(tx, customerMessages).filter(olderThan(3)),
  ].slice(0, mostPurged)
  for (const { uid } of old) deleteDoc(tx, 'qd_ord', uid)
  return old.length
}

function restoreRestaurantDocs(tx: Tx, docs: readonly BackupDoc[]): number {
  // The backup may bring the first staff users, and the owner must not be sent to the login half-way.
  openSession(tx, restaurantStaff, requireOwner(tx, restaurantStaff).id)
  return restoreDocs(tx, docs)
}

export const settingsOperations = {
  writes: { saveRestaurantSettings, ensureQrKey, renewQrKey, purgeOldDocuments, restoreRestaurantDocs },
}

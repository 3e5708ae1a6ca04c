import { randomBytes } from 'node:crypto'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { type ApiRequest, textOf } from '#hub/api/apiRequest.ts'
import { commit } from '#hub/store/commit.ts'
import type { HubStore } from '#hub/store/HubStore.ts'
import { readDocument } from '#hub/store/storedDocuments.ts'
import { attemptLimit } from '../attemptLimit.ts'
import type { OpenAction } from '../openAction.ts'
import { guestMenuJson, guestPhotoJson, readSettings, restaurantOf, settingsId } from './guestMenu.ts'
import { guestStatus, isOrderKey, orderDocument } from './guestOrders.ts'

const tenMinutes = 600_000
const tooMany = 'Bohat zyada orders aa gaye. Thori dair baad bhejein ya waiter ko bulayein.'

/** Call it after an account's commit: a key that the commit has set leads guests to that account from now on. */
export function noteGuestKey(database: Sqlite, account: string, store: HubStore, { action, body }: ApiRequest): void {
  const writes = action === 'commit' && Array.isArray(body.writes) ? body.writes : []
  if (!writes.some((write) => write?.col === 'qd_cfg' && write.id === settingsId)) return
  const { qrKey } = readSettings(store)
  if (!/^\w{20}$/.test(qrKey)) return
  // A key can be read off any table, so an account that copies another's gets nothing by it. A replaced key
  // stays with its account too, or a stranger could put a menu of his own behind the old cards.
  database.all('INSERT OR IGNORE INTO guest_keys VALUES (?, ?)', qrKey, account)
  const [owner] = database.all('SELECT account FROM guest_keys WHERE key = ?', qrKey)
  if (owner.account === account) return
  // A restaurant that has moved to a new account with its backup: its new cards are to lead to it.
  const ownKey = randomBytes(10).toString('hex')
  commit(store, [{ col: 'qd_cfg', id: settingsId, set: { qrKey: ownKey, updatedAt: store.now() } }])
  database.all('INSERT INTO guest_keys VALUES (?, ?)', ownKey, account)
}

/** What the page behind a restaurant's QR card may ask: `s` is the restaurant's key, `t` the table. */
export function guestActions(
  database: Sqlite,
  storeOf: (account: string) => HubStore,
  now: () => number,
): Record<string, OpenAction> {
  // Ten people at one table order twice, and a large hall may do so all at once. With less for all tables together, who has
  // the cards of a few of them would shut out the others.
  const ordersOfTable = attemptLimit(20, tenMinutes, now, { message: tooMany })
  const ordersOfShop = attemptLimit(1000, tenMinutes, now, { message: tooMany })

  function visit({ query }: ApiRequest) {
    const key = query.get('s') ?? ''
    const table = query.get('t') ?? ''
    const sql = 'SELECT account FROM guest_keys JOIN accounts ON id = account WHERE key = ? AND NOT disabled'
    const account = database.all<{ account: string }>(sql, key)[0]?.account
    const store = account === undefined ? undefined : storeOf(account)
    const restaurant = store && restaurantOf(store)
    if (!store || restaurant?.settings.qrKey !== key)
      throw new ApiError(404, 'unknown_key', 'Yeh QR card ab nahi chalta. Waiter se naya card maangein.')
    if (table && !restaurant.tables.has(table)) throw unknownTable()
    return { account, store, restaurant, table }
  }

  return {
    guest_menu: (request) => {
      const { restaurant, table } = visit(request)
      return guestMenuJson(restaurant, table)
    },
    guest_photo: (request) => {
      const { store, restaurant } = visit(request)
      const dish = restaurant.dishes.get(request.query.get('dish') ?? '')
      if (!dish?.photo.startsWith('data:image/')) throw new ApiError(404, 'no_photo', 'Photo nahi mili.')
      return guestPhotoJson(store, dish)
    },
    guest_status: (request) => {
      const { store, table } = visit(request)
      return guestStatus(store, table, (request.query.get('orders') ?? '').split(','), now())
    },
    guest_order: (request) => {
      const { account, store, restaurant, table } = visit(request)
      if (!table) throw unknownTable()
      const key = textOf(request.body.key)
      if (!isOrderKey(key)) throw new ApiError(400, 'bad_key', 'Page dobara khol kar order bhejein.')
      const id = `qr_${key}`
      // The phone sends an order again when the answer was lost.
      const stored = readDocument(store, 'qd_ord', id).data
      if (stored) return { ok: true, lines: stored.lines ?? [] }
      if (!restaurant.settings.qrOrders)
        throw new ApiError(403, 'ordering_off', 'QR se order abhi band hai. Waiter ko bulayein.')
      const order = orderDocument(restaurant, table, request.body, now())
      ordersOfTable.take(`${account} ${table}`)
      ordersOfShop.take(account!)
      commit(store, [{ col: 'qd_ord', id, set: { ...order, uid: id } }])
      return { ok: true, lines: order.lines }
    },
  }
}

const unknownTable = () => new ApiError(404, 'unknown_table', 'Yeh table nahi mila. Waiter ko bulayein.')

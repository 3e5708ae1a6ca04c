import { resetCloudState } from './cloudCursors.ts'
import type { HubStore } from './HubStore.ts'
import { newHubId } from './openHubDatabase.ts'
import { outboxCount, refusedCount } from './outbox.ts'

/** Empties the store if it belongs to another account. What that account had not sent on yet is kept in a copy beside the file. */
export function bindAccount(store: HubStore, accountId: string): void {
  const owner = store.meta('owner_uid')
  if (owner === accountId) return
  if (owner !== undefined) {
    if (store.path !== ':memory:' && outboxCount(store) + refusedCount(store) > 0) {
      const copy = `${store.path}.${store.now()}.unsent`
      store.database.all('VACUUM INTO ?', copy)
      console.warn(`LAN hub: another account signed in; the unsent changes of the last one are in ${copy}`)
    }
    wipe(store)
  }
  store.setMeta('owner_uid', accountId)
}

/** The new hub id makes every device take this for a new hub. */
function wipe(store: HubStore): void {
  store.tx(() => {
    for (const table of [
      'docs',
      'applied_ops',
      'outbox',
      'refused',
      'devices',
      'history',
      'stock_counts',
      'shelf_moves',
      'device_positions',
    ])
      store.database.all(`DELETE FROM ${table}`)
    resetCloudState(store)
    store.setMeta('rev', 0)
    store.database.all('INSERT INTO history (rev, at) VALUES (0, 0)')
    store.setMeta('hub_id', newHubId())
  })
}

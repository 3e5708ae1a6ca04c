import { join } from 'node:path'
import { HubStore } from '#hub/store/HubStore.ts'
import { noteDamage } from '#hub/store/openOrBeginAnew.ts'

const maxOpenStores = 200

export const accountsFolder = (serverFolder: string): string => join(serverFolder, 'accounts')

/** The documents of each account, in a folder of its own. Those used last stay open. */
export function accountStores(folder: string, now: () => number, changed = (_account: string) => {}) {
  const open = new Map<string, HubStore>()
  const pathOf = (account: string) => join(folder, account, 'documents.sqlite')
  return {
    of(account: string): HubStore {
      const options = { now, forwards: false, changed: () => changed(account) }
      const store = open.get(account) ?? new HubStore(pathOf(account), options)
      // Inserted again, so that the map's first entry is the least recently used.
      open.delete(account)
      open.set(account, store)
      if (open.size > maxOpenStores) {
        const [oldest, unused] = open.entries().next().value!
        unused.close()
        open.delete(oldest)
      }
      return store
    },
    /** For one whose file is damaged: the devices fill it again. */
    beginAnew(account: string): void {
      noteDamage(pathOf(account))
      open.get(account)?.close()
      open.delete(account)
    },
    close: () => open.forEach((store) => void store.close()),
  }
}

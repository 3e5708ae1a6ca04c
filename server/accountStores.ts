import { existsSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { HubStore } from '#hub/store/HubStore.ts'
import { copyOf, copyPairings } from '#hub/store/openHubDatabase.ts'
import { noteDamage } from '#hub/store/openOrBeginAnew.ts'

const maxOpenStores = 200
/** Five busy years with photos come to a tenth of it. */
const maxAccountBytes = 4 * 1024 ** 3

export const accountsFolder = (serverFolder: string): string => join(serverFolder, 'accounts')

/** The documents of each account, in a folder of its own. Those used last stay open. */
export function accountStores(folder: string, now: () => number, isOwn = false, changed = (_account: string) => {}) {
  const open = new Map<string, HubStore>()
  const pathOf = (account: string) => join(folder, account, 'documents.sqlite')
  function openStore(account: string): HubStore {
    const store = new HubStore(pathOf(account), { now, forwards: false, isOwn, changed: () => changed(account) })
    // By its name the devices know a store that has lost everything, and fill it again.
    if (!existsSync(copyOf(store.path))) copyPairings(store)
    return store
  }
  return {
    of(account: string): HubStore {
      const store = open.get(account) ?? openStore(account)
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
    /** Refuses more for an account that has filled its share of the disk. */
    checkRoom(account: string): void {
      const { size = 0 } = statSync(pathOf(account), { throwIfNoEntry: false }) ?? {}
      if (size > maxAccountBytes)
        throw new ApiError(
          503,
          'no_room',
          'Is account ki server par jagah bhar gayi hai. Server ke malik se rabta karein.',
        )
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

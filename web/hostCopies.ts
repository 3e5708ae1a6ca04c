import { exportBackup } from '#core/shop/backup/backup.ts'
import type { BackupFolder, BackupPlatform } from '#core/shop/backup/runBackup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { CopyOperations, CopyPlaces } from '#core/sync/HostOperations.ts'

/** The copies that the desktop program keeps of the shop; none in a mere browser. */
export function hostCopies(shop: () => ShopController): BackupPlatform | undefined {
  const host = (globalThis as { posLan?: CopyOperations }).posLan
  if (!host) return undefined
  const email = () => shop().account.email
  const places = async (): Promise<CopyPlaces> => JSON.parse(await host.copies(email()))
  const request = async (name: string, options?: RequestInit) => {
    const answer = await fetch(await host.copyAddress(email(), name), options)
    if (!answer.ok) throw new Error(`${name}: ${answer.status}`)
    return answer
  }
  const folder: BackupFolder = {
    list: async () => (await places()).copies ?? [],
    read: async (name) => new Uint8Array(await (await request(name)).arrayBuffer()),
    write: async (name, bytes) => void (await request(name, { method: 'PUT', body: bytes as Uint8Array<ArrayBuffer> })),
    remove: async (name) => void (await host.removeCopy(email(), name)),
  }
  return {
    folders: async () => ((await places()).copies ? [folder] : []),
    databaseFile: async () => (await exportBackup(shop())).bytes,
    places,
    choose: async (place) => (await host.keepCopiesIn(place)) ?? undefined,
  }
}

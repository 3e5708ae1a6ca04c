import { accepted } from '#core/database/refusal.ts'
import { exportBackup, restoreDatabase } from '#core/shop/backup/backup.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { readBackupFile } from '#editions/shared/backup/backupDocs.ts'
import type { EditionBackup } from '#editions/shared/backup/editionBackup.tsx'
import type { sharedData } from '#editions/shared/data.ts'
import type { Counter } from '../Counter.ts'

type Backup = Required<Pick<Counter, 'backUp' | 'restore'>>

/** The main shell saves the whole database. */
export const databaseBackup = (shop: ShopController): Backup => ({
  backUp: async () => (await exportBackup(shop)).bytes,
  async restore(file) {
    const problem = await restoreDatabase(shop, file as Uint8Array)
    if (problem) throw new Error(problem)
  },
})

/** A kind with a shell of its own saves its documents, and what `more` it has. */
export function documentBackup(
  shop: ShopController,
  { collections, more, store, finish }: Pick<EditionBackup, 'collections' | 'more' | 'store' | 'finish'>,
): Backup {
  const calls = shop.calls<typeof sharedData>('shared')
  return {
    async backUp() {
      const docs: Record<string, unknown> = {}
      for (const name of collections) docs[name] = JSON.parse(`[${(await calls.backupPiece(name, '')).json}]`)
      return JSON.stringify({ app: 'Tallivo', at: Date.now(), docs, ...(await more?.(shop)) })
    },
    async restore(file) {
      const read = readBackupFile(file as string, 'Tallivo', collections)!
      const written = accepted(await (store?.(shop, read.docs, read) ?? calls.restoreDocs(read.docs)))
      await finish?.(shop, written, read)
    },
  }
}

import { accepted } from '#core/database/refusal.ts'
import type { BackupFile } from '#editions/shared/backup/backupDocs.ts'
import type { EditionBackup } from '#editions/shared/backup/editionBackup.tsx'
import { restaurantCalls } from '../calls.ts'
import { staffUsers } from '../staff/staffUser.ts'

const savedExpenses = ({ content }: BackupFile): unknown[] => (Array.isArray(content.expenses) ? content.expenses : [])

/** The three collections of the restaurant, and its expenses. */
export const restaurantBackup: EditionBackup = {
  name: 'Dinaro',
  stem: 'dinaro',
  collections: ['qd_cfg', 'qd_ord', 'qd_log'],
  users: staffUsers,
  more: async (shop) => {
    await shop.until(() => shop.expenses.loaded)
    return { expenses: shop.expenses.rows.map(({ id: _, ...expense }) => expense) }
  },
  store: (shop, docs) => restaurantCalls(shop).restoreRestaurantDocs(docs),
  finish: async (shop, written, file) => {
    const added = accepted(await restaurantCalls(shop).restoreExpenses(savedExpenses(file)))
    return `Restore mukammal: ${written} records, ${added} kharchay`
  },
  texts: {
    wrongFile: 'Yeh Dinaro backup file nahi hai',
    records: (file) => `${file.count} records • ${savedExpenses(file).length} kharchay`,
  },
}

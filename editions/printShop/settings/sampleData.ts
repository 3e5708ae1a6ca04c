/*
 * Connects the settings screen to the two seedings of the database, the usual rates and stock and
 * the demo records, and tells the user what came of it.
 */
import { accepted } from '#core/database/refusal.ts'
import { addDemo } from '#editions/shared/settings/demoActions.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { inform, notice } from '#kit/overlays/notice.ts'
import { customers } from '../khata/customer.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { orders } from '../orders/order.ts'

/**
 * Orders and customers decide this; rates, materials and payments do not count as work.
 */
export const hasNoWork = (khata: PrintKhata): boolean => khata.all(orders).length + khata.all(customers).length === 0

export async function loadStarterData({ db }: PrintKhata): Promise<void> {
  // A false result means that the shop had rates or materials and nothing was added.
  if (accepted(await db.seedStarterData())) notice('Shuru ke rates aur stock add ho gaye')
  else inform('Aap ke apne rates ya material pehle se hain, is liye kuch add nahi kiya.')
}

export const demoAction = ({ db }: PrintKhata): PageAction => ({
  label: 'Demo data',
  icon: 'star',
  // The text explains what will be made, and the seeding is handed over as a function for addDemo
  // to run.
  run: () => addDemo('Kuch customers, orders aur payments misal ke tor par ban jayen ge.', () => db.seedDemoData()),
})

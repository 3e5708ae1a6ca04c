/*
 * Collects what needs attention on the home page, with the sync first, then low stock, pending
 * repairs and money owed. Each figure is read through `useShop`, and the local `add` turns a
 * finding into an alert that leads to a menu entry. The list is built anew on each render and is
 * empty when nothing is wrong.
 */
import { totalReceivable } from '../../core/khata/shopKhata.ts'
import { lowStockProducts } from '../../core/products/stock/stockFigures.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { repairJobs } from '../../editions/mobile/repairs/repairJob.ts'
import { money } from '../../kit/formats/money.ts'
import type { Alert } from '../../kit/menus/openAlerts.tsx'
import type { EntryId } from '../menu/EntryId.ts'
import { useMenu } from '../menu/useMenu.ts'

/** What the shop should look at; the target is the menu entry that a press leads to. */
export function useHomeAlerts(): Alert[] {
  const kind = useShop(kindOf)
  const { pending, failed, text } = useShop(({ sync }) => sync)
  const low = useShop(lowStockProducts).length
  const docs = useShop((shop) => shop.docs)
  const receivable = useShop(totalReceivable).total
  const { has } = useMenu()
  const alerts: Alert[] = []
  // A target that this shop's menu lacks becomes 'home', so a press still has somewhere to go.
  const add = (icon: string, tone: Alert['tone'], title: string, target: EntryId) =>
    alerts.push({ icon, tone, title, target: has(target) ? target : 'home' })
  if (pending > 0 || failed > 0) add('cloud', failed > 0 ? 'danger' : 'warning', text, 'cloudSync')
  // Only the sync alert can reach this kind. The return stands below the hooks because React needs
  // the same hooks on each render.
  if (kind === 'easypaisa') return alerts
  // With 3 low products the target is 'reorder' if the menu has it, else 'products', and `add`
  // makes it 'home' if that is missing too.
  if (low > 0) add('stocks', 'warning', `${low} products ka stock kam hai`, has('reorder') ? 'reorder' : 'products')
  const repairs = kind === 'mobile' ? docs.of(repairJobs).filter(({ status }) => status === 'pending').length : 0
  if (repairs > 0) add('repair', 'info', `${repairs} repair jobs pending hain`, 'repairJobs')
  if (receivable > 0) add('due_list', 'info', `Udhaar lena: ${money(receivable)}`, 'customers')
  return alerts
}

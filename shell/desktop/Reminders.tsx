import { sumOf } from '#core/formats/sumOf.ts'
import { totalReceivable } from '#core/khata/shopKhata.ts'
import { lowStockProducts } from '#core/products/stock/stockFigures.ts'
import { useShop } from '#core/shop/useShop.ts'
import { hiddenAmount, money } from '#kit/formats/money.ts'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import type { EntryLink } from '../menu/ShopMenus.ts'
import { useMenu } from '../menu/useMenu.ts'
import css from './DaySummaryPanel.module.css'

export interface Reminder {
  icon: string
  tone: Tone
  title: string
  text: string
  brief?: boolean
  leadsTo: EntryLink
}

/** Leaves out the items that are `false`, and its title when none is left. */
export function Reminders({ items }: { items: readonly (Reminder | false)[] }) {
  const reminders = items.filter((item) => item !== false)
  const { opener } = useMenu()
  if (reminders.length === 0) return null
  return (
    <>
      <SectionTitle caption>Yaad dehani</SectionTitle>
      <div className={css.reminders}>
        {reminders.map(({ leadsTo, ...reminder }) => (
          <HintTile key={reminder.title} {...reminder} onOpen={opener(leadsTo)} />
        ))}
      </div>
    </>
  )
}

/** The first three products that are running out; empty when there is none. */
export const useLowStockNames = (): string =>
  useShop(lowStockProducts)
    .slice(0, 3)
    .map(({ name }) => name)
    .join(', ')

const amountText = (value: number, hidden: boolean) => (hidden ? hiddenAmount : money(value))

/** What the shop owes its suppliers, and to whom it owes the most. */
export function useSupplierReminder(hidden: boolean): Reminder | false {
  const owed = useShop((shop) => shop.suppliers).rows.filter(({ balanceToGive }) => balanceToGive > 0)
  if (owed.length === 0) return false
  const first = owed.reduce((most, supplier) => (supplier.balanceToGive > most.balanceToGive ? supplier : most))
  const total = sumOf(owed, ({ balanceToGive }) => balanceToGive)
  const text = `${first.name} ${amountText(first.balanceToGive, hidden)} • kul ${amountText(total, hidden)}`
  return { icon: 'suppliers', tone: 'info', title: 'Supplier ko dena', text, leadsTo: 'suppliers' }
}

export function useUdhaarReminder(hidden: boolean): Reminder | false {
  const { customers, total } = useShop(totalReceivable)
  const text = `${customers} customers • ${amountText(total, hidden)}`
  return customers > 0 && { icon: 'due_list', tone: 'warning', title: 'Udhaar yaad', text, leadsTo: 'udhaarReminders' }
}

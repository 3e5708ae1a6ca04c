import { totalReceivable } from '../../core/khata/shopKhata.ts'
import { lowStockProducts } from '../../core/products/stock/stockFigures.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop } from '../../core/shop/useShop.ts'
import { repairJobs } from '../../editions/mobile/repairs/repairJob.ts'
import { hiddenAmount, money } from '../../kit/formats/money.ts'
import { HintTile } from '../../kit/surfaces/HintTile.tsx'
import { SectionTitle } from '../../kit/surfaces/SectionTitle.tsx'
import type { Tone } from '../../kit/theme/styling.ts'
import { useExpiring } from '../home/useExpiring.ts'
import type { EntryId } from '../menu/EntryId.ts'
import { useMenu } from '../menu/useMenu.ts'
import css from './DaySummaryPanel.module.css'

interface Reminder {
  icon: string
  tone: Tone
  title: string
  text: string
  brief?: boolean
  leadsTo: EntryId
}

export function Reminders({ hidden }: { hidden: boolean }) {
  const reminders = useReminders(hidden)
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

function useReminders(hidden: boolean): Reminder[] {
  const kind = useShop(kindOf)
  const low = useShop(lowStockProducts)
  const { soon } = useExpiring(30)
  const repairs = useShop((shop) => shop.docs)
    .of(repairJobs)
    .filter(({ status }) => status === 'pending').length
  const receivable = useShop(totalReceivable)
  const payable = usePayable()
  const amount = (value: number) => (hidden ? hiddenAmount : money(value))
  const names = low
    .slice(0, 3)
    .map(({ name }) => name)
    .join(', ')

  const reminders: (Reminder | false)[] = [
    kind === 'mobile' &&
      repairs > 0 && {
        icon: 'repair',
        tone: 'info',
        title: 'Repair pending',
        text: `${repairs} jobs`,
        leadsTo: 'repairJobs',
      },
    kind === 'garments' &&
      low.length > 0 && {
        icon: 'size',
        tone: 'warning',
        title: 'Size khatam ho rahe',
        text: names,
        leadsTo: 'sizeColorStock',
      },
    !['mobile', 'garments'].includes(kind) &&
      soon > 0 && {
        icon: 'warranty',
        tone: 'danger',
        title: 'Expiry qareeb',
        text: `${soon} items 30 din mein`,
        leadsTo: 'expiry',
      },
    !['mobile', 'garments'].includes(kind) &&
      low.length > 0 && {
        icon: 'stocks',
        tone: 'warning',
        title: 'Stock khatam',
        text: names,
        brief: true,
        leadsTo: 'reorder',
      },
    payable !== undefined && {
      icon: 'suppliers',
      tone: 'info',
      title: 'Supplier ko dena',
      text: `${payable.name} ${amount(payable.most)} • kul ${amount(payable.total)}`,
      leadsTo: 'suppliers',
    },
    kind !== 'general' &&
      receivable.customers > 0 && {
        icon: 'due_list',
        tone: 'warning',
        title: 'Udhaar yaad',
        text: `${receivable.customers} customers • ${amount(receivable.total)}`,
        leadsTo: 'udhaarReminders',
      },
  ]
  return reminders.filter((reminder) => reminder !== false)
}

/** What the shop owes its suppliers, and whom the most. */
function usePayable(): { name: string; most: number; total: number } | undefined {
  const { rows } = useShop((shop) => shop.suppliers)
  const owed = rows.filter(({ balanceToGive }) => balanceToGive > 0)
  if (owed.length === 0) return undefined
  const first = owed.reduce((most, supplier) => (supplier.balanceToGive > most.balanceToGive ? supplier : most))
  const total = owed.reduce((sum, { balanceToGive }) => sum + balanceToGive, 0)
  return { name: first.name, most: first.balanceToGive, total }
}

import { isWithin } from '#core/formats/dates.ts'
import type { KindAlert } from '#editions/shared/shell/alerts.ts'
import { counted } from '#kit/formats/numberWords.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { entries } from '../menu.ts'
import { isLate } from '../orders/order.ts'

/** What wants the shop's attention. */
export function homeNotices(khata: PrintKhata, now = Date.now()): KindAlert[] {
  const jobs = khata.loaded ? khata.jobsInHand() : []
  const today = periodRange('today', now)
  const late = jobs.filter((order) => isLate(order, now))
  const dueToday = jobs.filter(({ due }) => isWithin(today, due))
  const ready = dueToday.filter(({ status }) => status === 'ready').length
  const low = khata.lowMaterials()
  const notices: (KindAlert | false)[] = [
    late.length > 0 && {
      icon: 'warning',
      tone: 'danger',
      title: `${counted(late.length, 'job')} late ho gayi`,
      detail: late
        .slice(0, 4)
        .map(({ cust }) => khata.customerName(cust))
        .join(', '),
      entry: entries.jobs,
    },
    dueToday.length > 0 && {
      icon: 'clock',
      tone: 'info',
      title: `${counted(dueToday.length, 'job')} aaj deliver karni hain`,
      detail: `${ready} tayyar • ${dueToday.length - ready} baqi`,
      entry: entries.jobs,
    },
    low.length > 0 && {
      icon: 'roll',
      tone: 'warning',
      title: low.length === 1 ? `${low[0].name} kam reh gaya` : `${low.length} cheezein kam reh gayi`,
      detail: low
        .slice(0, 3)
        .map(({ name }) => name)
        .join(', '),
      entry: entries.stock,
    },
  ]
  return notices.filter((one) => one !== false)
}

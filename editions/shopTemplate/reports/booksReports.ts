import type { DateRange } from '#core/formats/dates.ts'
import { amountText } from '#core/formats/numberText.ts'
import { type ReportSection, withTotal } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { BooksStore } from '../BooksStore.ts'
import { periodBills, periodReturns, periodTotals, totalsOf } from '../dashboard/periodTotals.ts'
import type { BooksReport } from './ReportsScreen.tsx'

export const asOfToday = (text: string): string => `${text} • ${dateText(Date.now())}`

/** One row for each day on which something was sold or came back. */
export function dailySection(books: BooksStore, range: DateRange): ReportSection {
  const dayOf = ({ date }: { date: number }) => new Date(date).setHours(0, 0, 0, 0)
  const sold = Map.groupBy(periodBills(books, range), dayOf)
  const returned = Map.groupBy(periodReturns(books, range), dayOf)
  const days = [...new Set([...sold.keys(), ...returned.keys()])].sort((a, b) => a - b)
  const rows = days.map((day) => {
    const totals = totalsOf(books, sold.get(day) ?? [], returned.get(day) ?? [])
    return [dateText(day), totals.bills, totals.sale, totals.cash, totals.udhaar, totals.other, totals.profit]
  })
  const headers = ['Tareekh', 'Bills', 'Sale', 'Cash', 'Udhaar', 'Online / card', 'Profit']
  return withTotal({ headers, rows, amounts: [2, 3, 4, 5, 6] }, [1])
}

export const dailyReport: BooksReport<BooksStore> = {
  icon: 'calendar',
  tone: 'primary',
  title: 'Roz ki sale aur profit',
  subtitle: 'Cash / udhaar / online',
  make(books, period) {
    const { sale, profit, bills } = periodTotals(books, period)
    return {
      title: this.title,
      subtitle: period.name,
      sections: [dailySection(books, period)],
      summary: [
        ['Sale', money(sale)],
        ['Profit', money(profit)],
        ['Bills', amountText(bills)],
      ],
    }
  },
}

import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Figure } from '#editions/shared/dashboard/DashboardPage.tsx'
import { changeText, marginText, periodLabel } from '#editions/shared/dashboard/periods.ts'
import { type Period, periodRange } from '#kit/formats/periodRange.ts'
import { signTone } from '#kit/theme/styling.ts'
import { Money } from '#kit/typography/Money.tsx'
import type { BooksStore } from '../BooksStore.ts'
import { type PeriodTotals, periodTotals } from './periodTotals.ts'

/** A figure that is made from the bills waits for all of them. */
export const fromBills = (books: BooksStore, amount: number, hidden = false) =>
  books.loaded ? <Money amount={amount} hidden={hidden} /> : '…'

export function saleFigure(books: BooksStore, period: Period, { sale, bills }: PeriodTotals): Figure {
  const change = period === 'today' && `kal se ${changeText(sale, periodTotals(books, periodRange('yesterday')).sale)}`
  return {
    icon: 'sale',
    label: `${periodLabel(period)} ki sale`,
    value: fromBills(books, sale),
    sub: books.loaded && dotted(`${amountText(bills)} bills`, change),
  }
}

export function profitFigure(books: BooksStore, { profit, sale }: PeriodTotals, expenses?: number): Figure {
  const look = { icon: 'profit', tone: 'success', label: expenses === undefined ? 'Profit' : 'Asal munafa' } as const
  const left = profit - (expenses ?? 0)
  if (books.hidesCost) return { ...look, value: <Money amount={0} hidden />, sub: 'PIN se khule ga' }
  const sub =
    expenses === undefined ? marginText(profit, sale) : `Profit ${amountText(profit)} − kharcha ${amountText(expenses)}`
  return {
    ...look,
    value: fromBills(books, left),
    valueTone: signTone(left),
    sub: books.loaded && sub,
  }
}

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

/** What is left of the profit after expenses, in a kind that keeps them. */
export const netProfit = (profit: number, expenses?: number): { left: number; text: string } | undefined =>
  expenses === undefined
    ? undefined
    : { left: profit - expenses, text: `Profit ${amountText(profit)} − kharcha ${amountText(expenses)}` }

export function profitFigure(books: BooksStore, { profit, sale }: PeriodTotals, expenses?: number): Figure {
  const net = netProfit(profit, expenses)
  const look = { icon: 'profit', tone: 'success', label: net ? 'Asal munafa' : 'Profit' } as const
  const left = net?.left ?? profit
  if (books.hidesCost) return { ...look, value: <Money amount={0} hidden />, sub: 'PIN se khule ga' }
  return {
    ...look,
    value: fromBills(books, left),
    valueTone: signTone(left),
    sub: books.loaded && (net?.text ?? marginText(profit, sale)),
  }
}

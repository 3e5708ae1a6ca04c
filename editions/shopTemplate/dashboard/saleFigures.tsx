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

type Profit = Pick<ReturnType<typeof periodTotals>, 'profit' | 'lost'>

/** What is left of the profit after expenses, in a kind that keeps them, and losses. Without either there is nothing to say. */
export function netProfit({ profit, lost }: Profit, expenses?: number): { left: number; text: string } | undefined {
  if (expenses === undefined && lost === 0) return undefined
  const off = [
    (expenses || lost === 0) && `kharcha ${amountText(expenses ?? 0)}`,
    lost !== 0 && `nuqsan ${amountText(lost)}`,
  ]
  const text = [`Profit ${amountText(profit)}`, ...off].filter(Boolean).join(' − ')
  return { left: profit - lost - (expenses ?? 0), text }
}

export function profitFigure(books: BooksStore, totals: Profit & { sale: number }, expenses?: number): Figure {
  const { profit, sale } = totals
  const net = netProfit(totals, expenses)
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

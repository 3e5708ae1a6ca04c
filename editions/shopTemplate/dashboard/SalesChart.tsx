import { SevenDayChart } from '#editions/shared/dashboard/dashboardCards.tsx'
import { useBooks } from '../useBooks.ts'
import { periodTotals } from './periodTotals.ts'

/** The sale of the last seven days, and its profit unless staff are at work. */
export function SalesChart({ height }: { height?: number }) {
  const books = useBooks()
  const names = books.hidesCost ? ['Sale'] : ['Sale', 'Profit']
  return (
    <SevenDayChart
      names={names}
      height={height}
      amountsOf={(day) => {
        const { sale, profit } = periodTotals(books, day)
        return [sale, profit].slice(0, names.length)
      }}
    />
  )
}

import type { DateRange } from '#core/formats/dates.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { datedIn, periodTotals } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { soldGoods } from '#editions/shopTemplate/dashboard/soldGoods.ts'
import type { DeliveryOrder } from '#editions/shopTemplate/deliveries/delivery.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { methodLabel } from '#editions/shopTemplate/parties/payment.ts'
import type { BooksReport } from '#editions/shopTemplate/reports/ReportsScreen.tsx'
import { columnSum, largestFirst, type Report, type ReportSection, tableOf, withTotal } from '#kit/data/report.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { closingDifference, closingStatus, type DayClosing } from '../closing/dayClosing.ts'
import { expenseCategoryLabel } from '../expenses/expense.ts'
import type { HardwareStore } from '../kind.ts'
import { shadeDisplayName } from '../shades/shade.ts'

type HardwareReport = BooksReport<HardwareStore>

const periodExpenseTotal = (books: HardwareStore, range: DateRange): number =>
  sumOf(datedIn(books.expenses.rows, range), ({ amount }) => amount)

/** For the pages that take expenses off the profit; nothing while the shop keeps none. */
export const expensesIn = (books: HardwareStore) =>
  books.settings.exp ? (range: DateRange) => periodExpenseTotal(books, range) : undefined

export const shadeReport: HardwareReport = {
  icon: 'paint_shade',
  tone: 'pink',
  title: 'Paint shade report',
  subtitle: 'Kaun sa rang zyada bika',
  make(books, period) {
    const tinted = [...soldGoods(books, period)].filter(({ shade }) => shade)
    const sold = [...Map.groupBy(tinted, ({ shade = '' }) => shade)].map(([shade, goods]) => [
      shade,
      goods.filter(({ isReturn }) => !isReturn).length,
      sumOf(goods, ({ sale }) => sale),
    ])
    const saved = books.shades.rows
    const formulas = saved.map((shade) => [
      shadeDisplayName(shade),
      customerName(books, shade.cust),
      shade.product,
      dateText(shade.createdAt),
    ])
    const brands = [...Map.groupBy(saved, ({ brand }) => brand || '-')].map(([brand, { length }]) => [brand, length])
    return {
      title: this.title,
      subtitle: period.name,
      sections: [
        {
          title: 'Kaun sa rang zyada bika',
          headers: ['Shade', 'Kitni baar', 'Sale'],
          rows: largestFirst(sold, 2),
          amounts: [2],
        },
        { title: 'Save kiye formule', headers: ['Shade', 'Customer', 'Product', 'Tareekh'], rows: formulas },
        { title: 'Brand', headers: ['Brand', 'Formule'], rows: brands },
      ],
    }
  },
}

export const deliveryReport: HardwareReport = {
  icon: 'delivery',
  tone: 'blue',
  title: 'Delivery report',
  subtitle: 'Chakkar, kiraya, driver',
  make: (books, period) => tripsReport(books, datedIn(books.deliveries.rows, period), period.name),
}

export function tripsReport(books: HardwareStore, trips: readonly DeliveryOrder[], subtitle: string): Report {
  const { numberText, steps } = books.kind.delivery
  const rows = trips.map(({ no, date, site, cust, driver, vehicle, step, charge }) => [
    numberText(no),
    dateText(date),
    site || customerName(books, cust),
    driver,
    vehicle,
    steps[step],
    charge,
  ])
  const drivers = [...Map.groupBy(trips, ({ driver }) => driver || '-')].map(([driver, own]) => [
    driver,
    own.length,
    sumOf(own, ({ charge }) => charge),
  ])
  const charges = columnSum(rows, 6)
  const headers = ['D #', 'Tareekh', 'Site / customer', 'Driver', 'Gari', 'Haal', 'Kiraya']
  return {
    title: deliveryReport.title,
    subtitle,
    sections: [
      { title: 'Delivery', headers, rows, amounts: [6], total: ['Kul', '', '', '', '', trips.length, charges] },
      { title: 'Driver', headers: ['Driver', 'Chakkar', 'Kiraya'], rows: drivers, amounts: [2] },
    ],
    summary: [
      ['Chakkar', String(trips.length)],
      ['Kiraya', money(charges)],
    ],
  }
}

export const expenseReport = {
  icon: 'expense',
  tone: 'red',
  title: 'Kharche aur asal munafa',
  subtitle: 'Profit − kharcha • qisam-wise',
  make(books, period) {
    const { sale, profit } = periodTotals(books, period)
    const expenses = datedIn(books.expenses.rows, period)
    const spent = periodExpenseTotal(books, period)
    const account = [
      ['Sale', sale],
      ['Profit (maal par)', profit],
      ['Kharcha', spent],
      ['Asal munafa', profit - spent],
    ]
    const categories = [...Map.groupBy(expenses, ({ cat }) => expenseCategoryLabel(cat))].map(([label, own]) => [
      label,
      sumOf(own, ({ amount }) => amount),
    ])
    const rows = expenses.map(({ date, cat, note, method, amount }) => [
      dateText(date),
      expenseCategoryLabel(cat),
      note,
      methodLabel(method),
      amount,
    ])
    return {
      title: this.title,
      subtitle: period.name,
      sections: [
        { title: 'Hisaab', headers: ['Hisaab', 'Raqam'], rows: account, amounts: [1] },
        withTotal({ title: 'Kharcha (qisam)', headers: ['Qisam', 'Raqam'], rows: categories, amounts: [1] }),
        { title: 'Kharche', headers: ['Tareekh', 'Qisam', 'Tafseel', 'Kahan se', 'Raqam'], rows, amounts: [4] },
      ],
      summary: [
        ['Profit', money(profit)],
        ['Kharcha', money(spent)],
        ['Asal munafa', money(profit - spent)],
      ],
    }
  },
} satisfies HardwareReport

const statusLabels = { even: 'Barabar', short: 'SHORT', over: 'OVER' }

/** Closed days as a table. */
export const closingSection = (closings: readonly DayClosing[], tolerance: number): ReportSection =>
  tableOf(closings, [
    ['Din', ({ day }) => dateText(day), { total: 'Kul' }],
    ['Subah ka galla', ({ opening }) => opening, 'amount'],
    ['Cash aaya', ({ cashIn }) => cashIn, 'amount'],
    ['Cash gaya', ({ cashOut }) => cashOut, 'amount'],
    ['Hona chahiye', ({ expected }) => expected, 'amount'],
    ['Gina', ({ counted }) => counted, 'amount'],
    ['Farq', closingDifference, 'sum'],
    ['Haal', (closing) => statusLabels[closingStatus(closing, tolerance)]],
  ])

export const closingReport: HardwareReport = {
  icon: 'closing',
  tone: 'green',
  title: 'Day closing report',
  subtitle: 'Galla short / over',
  make(books, { start, end, name }) {
    const { closingTolerance } = books.settings
    const days = books.closings.rows.filter(({ day }) => day >= start && day <= end)
    const short = days.filter((closing) => closingStatus(closing, closingTolerance) === 'short')
    return {
      title: 'Day closing (galla)',
      subtitle: name,
      sections: [closingSection(days, closingTolerance)],
      summary: [
        ['Din', String(days.length)],
        ['Short din', String(short.length)],
      ],
    }
  },
}

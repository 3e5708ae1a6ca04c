/*
 * Builds the print shop's reports as plain tables from the khata's records. `buildPrintReport`
 * looks up an entry of `printReports` and lets its `sections` function read the khata for the
 * range; `summaryReport` joins the period's main figures with the category tables. Work arrives as
 * orders with a sign, and the sums multiply by it, so a cancellation takes back what was booked.
 * Balances and remaining stock are as of now, whichever range is asked for.
 */
import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { columnSum, largestFirst, type Report, type ReportSection, tableOf } from '#kit/data/report.ts'
import { dateText, dateTimeText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { ageText } from '../khata/customerParts.tsx'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { materialAmount, materials, materialUse } from '../materials/material.ts'
import { dueMomentText } from '../orders/dueLabel.ts'
import {
  isLate,
  jobSummary,
  orders,
  orderTotal,
  type PrintOrder,
  promisedUntil,
  stateText,
  sumOfWork,
} from '../orders/order.ts'
import { lineAmount, lineCost, lineSqFt } from '../orders/orderLine.ts'
import { methodText } from '../payments/payment.ts'
import { countedUnit, isByArea } from '../rates/rate.ts'
import { shortNumberText } from '../records.ts'
import { type ChosenRange, newCredit, periodFigures, reportPeriodLabel } from './periodFigures.ts'
import { amountsBy, paymentColumns, totalAmount } from './recordColumns.ts'

interface ReportKind {
  title: string
  detail: string
  icon: IconKey
  /** always shows the state of today */
  hasNoPeriod?: boolean
  /**
   * The range is passed to each report, but one with `hasNoPeriod` may ignore it, as `dueList`
   * does.
   */
  sections: (khata: PrintKhata, range: DateRange) => ReportSection[]
}

/**
 * `satisfies` checks each entry and still keeps the exact keys, from which `ReportKey` is derived.
 * The section functions can be named here because function declarations are hoisted.
 */
export const printReports = {
  day: { title: 'Roz ka hisaab', detail: 'Har din ka kaam, wusooli aur kharcha', icon: 'calendar', sections: byDay },
  cat: { title: 'Kaam ki qisam', detail: 'Kaun sa kaam kitna hua', icon: 'categories', sections: byCategory },
  cust: { title: 'Customer-wise', detail: 'Kis ne kitna kaam karwaya', icon: 'customers', sections: byCustomer },
  due: {
    title: 'Udhaar list',
    detail: 'Kis se kitne lene hain',
    icon: 'due_list',
    hasNoPeriod: true,
    sections: dueList,
  },
  pay: { title: 'Wusooli', detail: 'Cash, bank aur wallet', icon: 'payments', sections: received },
  profit: { title: 'Munafa / nuqsan', detail: 'Kaam, laagat aur kharcha', icon: 'profit', sections: profitAndLoss },
  mat: { title: 'Material istemal', detail: 'Kitna laga, kitna baqi', icon: 'roll', sections: materialUsed },
  late: { title: 'Late jobs', detail: 'Jo waqt par tayyar nahi hue', icon: 'clock', sections: lateJobs },
} satisfies Record<string, ReportKind>

export type ReportKey = keyof typeof printReports

export function buildPrintReport(khata: PrintKhata, key: ReportKey, range: ChosenRange): Report {
  // The annotation widens the entry to `ReportKind`; without it `hasNoPeriod` could not be read
  // from entries that don't have it.
  const { title, hasNoPeriod, sections }: ReportKind = printReports[key]
  return { title, subtitle: hasNoPeriod ? 'Aaj tak' : reportPeriodLabel(range), sections: sections(khata, range) }
}

/** The figures of the reports page, for its export. */
export function summaryReport(khata: PrintKhata, range: ChosenRange): Report {
  const { bills, work, received, sqFt, cost, spent, profit } = periodFigures(khata, range)
  // `Object.entries` keeps the order in which these text keys are written, so that is the order of
  // the rows.
  const rows = Object.entries({
    'Kaam (bills)': work,
    Wusool: received,
    'Naya udhaar': newCredit(khata, range),
    'Print hua (sq ft)': sqFt,
    'Material laagat': cost,
    Kharcha: spent,
    'Munafa (andaza)': profit,
  })
  return {
    title: 'Report',
    subtitle: reportPeriodLabel(range),
    summary: [
      ['Bills', String(bills)],
      ['Kaam', money(work)],
      ['Wusool', money(received)],
    ],
    sections: [{ title: 'Khulasa', headers: ['Cheez', 'Raqam'], rows, amounts: [1] }, ...byCategory(khata, range)],
  }
}

/**
 * A day gets a row when it has work, a payment or an expense; empty days are left out. The last
 * column is money received less money spent, so unpaid work does not count in it.
 */
function byDay(khata: PrintKhata, range: DateRange): ReportSection[] {
  const dated = khata.recordsIn(range)
  // The key is the local midnight of the record's date: `setHours` returns the timestamp, so
  // records of one day share a key whatever their time.
  const perDay = <Row extends { date: number }>(rows: Row[]) =>
    Map.groupBy(rows, ({ date }) => new Date(date).setHours(0, 0, 0, 0))
  const [billed, paid, spent] = [perDay(dated.work), perDay(dated.payments), perDay(dated.expenses)]
  // The set joins the days of the three groups without duplicates, and the sort puts the newest
  // first.
  const days = [...new Set([...billed.keys(), ...paid.keys(), ...spent.keys()])].sort((a, b) => b - a)
  const rows = days.map((day) => {
    const bills = billed.get(day) ?? []
    const [came, went] = [totalAmount(paid.get(day) ?? []), totalAmount(spent.get(day) ?? [])]
    return [dateText(day), sumOfWork(bills, () => 1), sumOfWork(bills, orderTotal), came, went, came - went]
  })
  // Columns 1 to 5 are added up, the number of bills included. That column is missing from
  // `amounts` because it is a count and not money.
  const total = ['KUL', ...[1, 2, 3, 4, 5].map((column) => columnSum(rows, column))]
  return [{ headers: ['Tareekh', 'Bills', 'Kaam', 'Wusool', 'Kharcha', 'Bacha'], rows, amounts: [2, 3, 4, 5], total }]
}

/**
 * Each line carries the sign of its order, so sums can still subtract cancelled work once the
 * orders are taken apart.
 */
const soldLines = ({ work }: ReturnType<PrintKhata['recordsIn']>) =>
  work.flatMap(({ order, sign }) => order.lines.map((line) => ({ line, sign })))

/** What the jobs were charged with, before the bills' discounts and tax. */
function byCategory(khata: PrintKhata, range: DateRange): ReportSection[] {
  const sold = soldLines(khata.recordsIn(range))
  // The number of lines is the sum of the signs: a line sold and cancelled within the range gives
  // 1 - 1 = 0, though its category keeps a row.
  const categories = [...Map.groupBy(sold, ({ line }) => line.cat)].map(([cat, group]) => [
    cat,
    sumOf(group, ({ sign }) => sign),
    roundMoney(sumOf(group, ({ line, sign }) => sign * lineSqFt(line))),
    roundMoney(sumOf(group, ({ line, sign }) => sign * lineAmount(line))),
  ])
  // Lines are grouped by their name, and the first line of a group decides the unit shown. Each
  // quantity is still measured by its own line's unit: area for rates by area, else the count.
  const jobs = [...Map.groupBy(sold, ({ line }) => line.name)].map(([name, group]) => {
    const { unit } = group[0].line
    const quantity = sumOf(group, ({ line, sign }) => sign * (isByArea(line.unit) ? lineSqFt(line) : line.qty))
    const amount = roundMoney(sumOf(group, ({ line, sign }) => sign * lineAmount(line)))
    const cost = sumOf(group, ({ line, sign }) => sign * lineCost(line))
    return [
      name,
      `${shortNumberText(quantity)} ${isByArea(unit) ? 'sq ft' : countedUnit(group[0].line)}`,
      amount,
      cost,
      roundMoney(amount - cost),
    ]
  })
  // The second argument of `largestFirst` is the column to sort by, here the amount in both
  // tables. It has to follow if columns are moved.
  return [
    { title: 'Qisam', headers: ['Qisam', 'Lines', 'Sq ft', 'Raqam'], rows: largestFirst(categories, 3), amounts: [3] },
    {
      title: 'Kaam / material',
      headers: ['Kaam', 'Tadaad', 'Raqam', 'Laagat', 'Munafa'],
      rows: largestFirst(jobs, 2),
      amounts: [2, 3, 4],
      right: [1],
    },
  ]
}

/**
 * Rows come from the work in the range, so a customer who paid but ordered nothing in it is not
 * listed. The last column is the balance of today, which need not equal work less payments.
 */
function byCustomer(khata: PrintKhata, range: DateRange): ReportSection[] {
  const dated = khata.recordsIn(range)
  // Keyed by the customer's uid and not by the name, so two customers of the same name stay apart.
  const paid = new Map(amountsBy(dated.payments, ({ cust }) => cust))
  const rows = [...Map.groupBy(dated.work, ({ order }) => order.cust)].map(([cust, bills]) => [
    khata.customerName(cust),
    sumOfWork(bills, () => 1),
    sumOfWork(bills, orderTotal),
    paid.get(cust) ?? 0,
    khata.balance(cust),
  ])
  return [
    { headers: ['Customer', 'Bills', 'Kaam', 'Wusool', 'Kul baqi'], rows: largestFirst(rows, 2), amounts: [2, 3, 4] },
  ]
}

function dueList(khata: PrintKhata): ReportSection[] {
  // Where `ageText` gives no text, the age column says "opening" instead.
  const table = tableOf(khata.owingCustomers(), [
    ['Customer', ({ name }) => name, { total: 'KUL' }],
    ['Phone', ({ phone }) => phone],
    ['Baqi bills', ({ uid }) => khata.openOrders(uid).length],
    ['Purana', ({ uid }) => ageText(khata, uid) || 'opening'],
    ['Baqi', ({ uid }) => khata.balance(uid), 'sum'],
  ])
  return [table]
}

function received(khata: PrintKhata, range: DateRange): ReportSection[] {
  const paid = khata.recordsIn(range).payments
  // The total row is written by hand to match the payment columns: the label stands in the second
  // and the sum in the fifth.
  return [
    { title: 'Tareeqa', headers: ['Tareeqa', 'Raqam'], rows: amountsBy(paid, methodText), amounts: [1] },
    { ...tableOf(paid, paymentColumns(khata), 'Payments'), total: ['', 'KUL', '', '', totalAmount(paid)] },
  ]
}

function profitAndLoss(khata: PrintKhata, range: DateRange): ReportSection[] {
  const { work, discount, tax, cost, spent, profit } = periodFigures(khata, range)
  // The discount is shown but not subtracted, since the work is already net of it. The tax row
  // appears when tax is not zero; a period with nothing but a cancelled taxed bill shows it as a
  // positive amount.
  const rows = Object.entries({
    'Kaam (bills ka total)': work,
    'Discount diya': discount,
    ...(tax !== 0 && { 'Sales tax (aap ka nahi)': -tax }),
    'Material laagat (rate list ki cost se)': -cost,
    Kharcha: -spent,
    'Munafa (andaza)': profit,
  })
  const byKind = amountsBy(khata.recordsIn(range).expenses, ({ cat }) => cat)
  return [
    { title: 'Hisaab', headers: ['Cheez', 'Raqam'], rows, amounts: [1] },
    { title: 'Kharcha qisam-wise', headers: ['Qisam', 'Raqam'], rows: byKind, amounts: [1] },
  ]
}

/**
 * Lists each material, used or not. Usage is worked out from the lines sold, both by area and by
 * count times `use`, and `materialUse` gets both; stock moves entered by hand fill the columns
 * beside it.
 */
function materialUsed(khata: PrintKhata, range: DateRange): ReportSection[] {
  const dated = khata.recordsIn(range)
  const linesByMaterial = Map.groupBy(soldLines(dated), ({ line }) => line.stock)
  // `false` counts as 0 and sorts first, so inks end up last and the others keep their order.
  // `toSorted` makes a copy and leaves the khata's own list as it was.
  const inksLast = khata.all(materials).toSorted((a, b) => Number(a.kind === 'ink') - Number(b.kind === 'ink'))
  const rows = inksLast.map((material) => {
    const lines = linesByMaterial.get(material.uid) ?? []
    const moves = dated.moves.filter(({ stock }) => stock === material.uid)
    return [
      material.name,
      materialAmount(
        material,
        materialUse(
          material,
          sumOf(lines, ({ line, sign }) => sign * lineSqFt(line)),
          sumOf(lines, ({ line, sign }) => sign * line.qty * line.use),
        ),
      ),
      sumOf(moves, ({ qty }) => Math.max(qty, 0)),
      sumOf(moves, ({ qty }) => Math.max(-qty, 0)),
      materialAmount(material, khata.stockOf(material).left),
    ]
  })
  return [{ headers: ['Material', 'Laga', 'Aaya', 'Nikla', 'Ab baqi'], rows, right: [1, 4] }]
}

/** A job may be handed over without ever being called ready. */
const readyAt = ({ statusAt }: PrintOrder): number => statusAt.ready ?? statusAt.delivered

/**
 * The due date decides the period, not the order's date, so an old order due within the range is
 * listed. A job counts when it is late by now or became ready after the promised moment. With
 * neither a ready nor a delivered time, the comparison is false and `isLate` alone decides.
 */
function lateJobs(khata: PrintKhata, range: DateRange): ReportSection[] {
  const rows = khata
    .all(orders)
    .filter(
      (order) =>
        !order.cancelled && isWithin(range, order.due) && (isLate(order) || readyAt(order) > promisedUntil(order)),
    )
    .map((order) => [
      khata.label(order),
      khata.customerName(order.cust),
      jobSummary(order),
      dueMomentText(order.due),
      isLate(order) ? `Abhi tak ${stateText(order)}` : `Late tayyar hua (${dateTimeText(readyAt(order))})`,
    ])
  return [{ headers: ['Bill', 'Customer', 'Kaam', 'Delivery thi', 'Haal'], rows }]
}

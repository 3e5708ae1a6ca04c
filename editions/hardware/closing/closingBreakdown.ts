import { cashByRow, countedAt, dayRange, type Movement, openingOn } from '#core/closing/drawer.ts'
import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { createDoc, docsBetween } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import { type DateRange, isWithin } from '#core/formats/dates.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { isCash } from '#editions/shopTemplate/bills/bill.ts'
import { datedIn } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { returnTotal } from '#editions/shopTemplate/returns/return.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { type HardwareStore, hardware } from '../kind.ts'
import { type DayClosing, dayClosingId, dayClosings, drawerCounts } from './dayClosing.ts'

const lineLabels = new Map([
  ['sale', '+ Cash sale (bills)'],
  ['wasool', '+ Udhaar wasooli (cash)'],
  ['supRet', '+ Supplier se wapsi (cash)'],
  ['pur', '- Purchase (cash diya)'],
  ['supPay', '- Supplier ko diya (cash)'],
  ['exp', '- Kharche (galle se)'],
  ['custRet', '- Customer ko wapsi (cash)'],
])

export const closingLineLabel = (key: string): string => lineLabels.get(key) ?? key

/** Whether a row's money comes in or goes out. */
export const signOf = (key: string): 1 | -1 => (closingLineLabel(key).startsWith('-') ? -1 : 1)

/** Gives the documents of a family that are dated in a period. */
type DatedIn = <V extends { date: number }>(family: DocFamily<V>, period: DateRange) => readonly Doc<V>[]

/** The money that moved in a period. */
function movementsIn(period: DateRange, datedIn: DatedIn): Movement[] {
  // A bill is cancelled later on its day.
  const days = { ...period, start: periodRange('today', period.start).start }
  const { bills, payments, purchases, returns, expenses } = hardware.families
  const sold = datedIn(bills, days).map((bill) => ({ ...bill, row: 'sale', amount: bill.paid }))
  const moved = [
    ...sold,
    ...sold
      .filter((bill) => bill.cancelled)
      .map((bill) => ({ ...bill, amount: -bill.paid, date: bill.cancelledAt ?? bill.date })),
    ...datedIn(payments, days).map((payment) => ({ ...payment, row: payment.kind === 'sup' ? 'supPay' : 'wasool' })),
    ...datedIn(purchases, days).map((purchase) => ({ ...purchase, row: 'pur', amount: purchase.paid })),
    ...datedIn(returns, days).map((goods) => {
      return {
        ...goods,
        row: goods.kind === 'sup' ? 'supRet' : 'custRet',
        amount: returnTotal(goods),
        method: goods.refund,
      }
    }),
    ...datedIn(expenses, days).map((expense) => ({ ...expense, row: 'exp' })),
  ]
  return moved
    .filter(({ date, method }) => method !== 'khata' && isWithin(period, date))
    .map(({ date, row, amount, method }) => {
      return { at: date, row, amount: signOf(row) * amount, isBank: !isCash(method) }
    })
}

/** The cash of these movements by where it came from or went. */
function totalsOf(movements: readonly Movement[]) {
  const rows = cashByRow(movements)
  const parts = Object.fromEntries([...lineLabels.keys()].map((row) => [row, signOf(row) * (rows.get(row) ?? 0) || 0]))
  const total = (sign: number) =>
    roundMoney(sumOf(Object.entries(parts), ([row, amount]) => (signOf(row) === sign ? amount : 0)))
  return { parts, cashIn: total(1), cashOut: total(-1) }
}

/** A day's cash as the books have it now. */
export function closingBreakdown({ shop }: HardwareStore, day: number) {
  const moved = (period: DateRange) => movementsIn(period, (family, days) => datedIn(shop.docs.of(family).rows, days))
  const { start } = periodRange('today', day)
  return { opening: openingOn(start, drawerCounts(shop), moved), ...totalsOf(moved(dayRange(start))) }
}

type DayCount = Pick<DayClosing, 'opening' | 'counted'> & Partial<Pick<DayClosing, 'deposit' | 'notes' | 'note' | 'by'>>

/** Stores the count with the day's cash as the books have it now. A second closing of a day takes the place of the first. */
export function closeDay(
  tx: Tx,
  day: number,
  { opening, counted, deposit = 0, notes = {}, note = '', by = '' }: DayCount,
): DayClosing {
  const { start, end } = periodRange('today', day)
  const moved = totalsOf(movementsIn({ start, end }, (family) => docsBetween(tx, family, start, end)))
  const uid = dayClosingId(start)
  const before = liveDoc(tx, dayClosings, uid)
  const createdAt = countedAt(start, counted, before && { ...before, at: before.createdAt }, tx.now)
  const values = {
    ...{ day: start, opening, counted, deposit, notes, note, createdAt },
    ...moved,
    expected: roundMoney(opening + moved.cashIn - moved.cashOut),
    by: before?.by || by,
  }
  if (!before) return createDoc(tx, dayClosings, values, uid)
  // All of it, changed or not: of two counters' counts one holds as a whole.
  upsertDoc(tx, dayClosings.write(values, uid))
  return liveDoc(tx, dayClosings, uid)!
}

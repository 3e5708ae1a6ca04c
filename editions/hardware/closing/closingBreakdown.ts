import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, createDoc, docsBetween } from '#core/database/documents/familyDocs.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import { datedIn } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { returnTotal } from '#editions/shopTemplate/returns/return.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { type HardwareStore, hardware } from '../kind.ts'
import { closingCarry, type DayClosing, dayClosingId, dayClosings } from './dayClosing.ts'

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

/** Gives the documents of a family that are dated on the day. */
type OfDay = <V extends { date: number }>(family: DocFamily<V>) => readonly Doc<V>[]

/** What passed through the drawer on a day. */
function cashOf(ofDay: OfDay) {
  const { bills, payments, purchases, returns, expenses } = hardware.families
  const isCash = ({ method }: { method: string }) => method === 'cash'
  const side = ({ kind }: { kind: string }) => (kind === 'sup' ? 'sup' : 'cust')
  // What is paid at once of an udhaar bill is cash.
  const sold = ofDay(bills).filter((bill) => !bill.cancelled && (isCash(bill) || bill.method === 'udhaar'))
  const paid = Object.groupBy(ofDay(payments).filter(isCash), side)
  const refunded = Object.groupBy(
    ofDay(returns).filter(({ refund }) => refund === 'cash'),
    side,
  )
  const incoming = {
    sale: sumOf(sold, (bill) => bill.paid),
    wasool: sumOf(paid.cust ?? [], ({ amount }) => amount),
    supRet: sumOf(refunded.sup ?? [], returnTotal),
  }
  const outgoing = {
    pur: sumOf(ofDay(purchases).filter(isCash), (purchase) => purchase.paid),
    supPay: sumOf(paid.sup ?? [], ({ amount }) => amount),
    exp: sumOf(ofDay(expenses).filter(isCash), ({ amount }) => amount),
    custRet: sumOf(refunded.cust ?? [], returnTotal),
  }
  const total = (amounts: Record<string, number>) => roundMoney(sumOf(Object.values(amounts), (amount) => amount))
  return { incoming, outgoing, cashIn: total(incoming), cashOut: total(outgoing) }
}

/** A day's cash as the page knows it. The drawer opens with what the last closing before that day left in it. */
export function closingBreakdown({ shop, closings }: HardwareStore, day: number) {
  const range = periodRange('today', day)
  const before = closings.rows.find((closing) => closing.day < range.start)
  return {
    ...cashOf((family) => datedIn(shop.docs.of(family).rows, range)),
    opening: before ? closingCarry(before) : 0,
  }
}

type DayCount = Pick<DayClosing, 'opening' | 'counted'> & Partial<Pick<DayClosing, 'deposit' | 'notes' | 'note' | 'by'>>

/** Stores the count with the day's cash as it is now. A second closing of a day takes the place of the first. */
export function closeDay(
  tx: Tx,
  day: number,
  { opening, counted, deposit = 0, notes = {}, note = '', by = '' }: DayCount,
): DayClosing {
  if (exceeds(deposit, counted)) refuse('Bank jama / ghar le gaye, gine hue cash se zyada nahi ho sakta')
  const { start, end } = periodRange('today', day)
  const { incoming, outgoing, cashIn, cashOut } = cashOf((family) => docsBetween(tx, family, start, end))
  const uid = dayClosingId(start)
  const values = {
    ...{ day: start, opening, cashIn, cashOut, counted, deposit, notes, note },
    expected: roundMoney(opening + cashIn - cashOut),
    parts: { ...incoming, ...outgoing },
    by: liveDoc(tx, dayClosings, uid)?.by || by,
    createdAt: tx.now,
  }
  return changeDoc(tx, dayClosings, uid, values) ?? createDoc(tx, dayClosings, values, uid)
}

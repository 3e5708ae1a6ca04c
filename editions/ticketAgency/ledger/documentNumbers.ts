import { docNumber, familyRows } from '#core/database/documents/docQueries.ts'
import { liveDocs, nextNo } from '#core/database/documents/familyDocs.ts'
import { markedNumber } from '#core/database/documents/numberMark.ts'
import { tally } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { type AgencyPayment, payments, seriesOf } from '../payments/payment.ts'
import { type AirTicket, inRefundState, tickets } from '../tickets/ticket.ts'
import { books } from './entries.ts'

/** Invoices, credit notes, receipts and payment vouchers. */
export type Series = 'INV' | 'CN' | 'RV' | 'PV'

export const docNumberText = (series: Series, no: number): string => (no > 0 ? seriesText(`${series}-`, no) : '')

interface Numbered {
  id: string
  at: number
  /** 0 for a record from before numbers were stored */
  no: number
}

/** The number of every document of a series: the stored one, else the next free one in the order of time. */
export function assignDocNumbers(entries: readonly Numbered[]): Map<string, number> {
  const inUse = new Set(entries.map(({ no }) => no))
  const numbers = new Map<string, number>()
  let counter = 0
  for (const { id, no } of entries.toSorted((a, b) => a.at - b.at || (a.id < b.id ? -1 : 1))) {
    if (no > 0) counter = Math.max(counter, Math.trunc(no))
    else while (inUse.has(++counter));
    numbers.set(id, no > 0 ? no : counter)
  }
  return numbers
}

interface LiveRecords {
  tickets(): readonly AirTicket[]
  payments(): readonly AgencyPayment[]
}

export function numbersOfSeries(series: Series, live: LiveRecords): Map<string, number> {
  const byCreation = ({ uid, createdAt, no }: AirTicket | AgencyPayment) => ({ id: uid, at: createdAt, no })
  const byRefund = ({ uid, statusAt, cnNo }: AirTicket) => ({ id: uid, at: statusAt, no: cnNo })
  if (series === 'INV') return assignDocNumbers(live.tickets().map(byCreation))
  if (series === 'CN') return assignDocNumbers(live.tickets().filter(inRefundState).map(byRefund))
  return assignDocNumbers(
    live
      .payments()
      .filter((payment) => seriesOf(payment) === series)
      .map(byCreation),
  )
}

/** Reads the whole series, but only in a shop that still has unnumbered records in it. */
const shownNumbers = (tx: Tx, series: Series): Map<string, number> =>
  tally(tx, books.unnumbered, series) > 0
    ? numbersOfSeries(series, { tickets: () => liveDocs(tx, tickets), payments: () => liveDocs(tx, payments) })
    : new Map()

/** The number that a record shows now. An edit stores it, so that it no longer moves. */
export const shownNumber = (tx: Tx, series: Series, uid: string, stored: number): number =>
  stored > 0 ? stored : (shownNumbers(tx, series).get(uid) ?? 0)

/**
 * Takes the next number of a series. Records in the recycle bin keep theirs, and the device remembers the last one it gave,
 * so that neither a restore nor a removal for good makes one number stand on two papers.
 */
export function nextDocNumber(tx: Tx, series: Series): number {
  const key = `zv_last_${series}_${tx.getPreference('data_owner') ?? ''}`
  let highest = Math.max(Number(tx.getPreference(key) ?? 0), highestStored(tx, series))
  for (const no of shownNumbers(tx, series).values()) highest = Math.max(highest, Math.trunc(no))
  tx.setPreference(key, highest + 1)
  return markedNumber(tx, highest + 1)
}

function highestStored(tx: Tx, series: Series): number {
  if (series === 'INV') return nextNo(tx, tickets, { withDeleted: true }) - 1
  const [rows, ...values] = familyRows(series === 'CN' ? tickets : payments, series === 'CN' ? 'date' : 'no')
  const key = (name: string) => `iif(json_valid(data), json_extract(data, '$.${name}'), NULL)`
  // Looking for the key's name is many times faster than parsing every ticket.
  const sql =
    series === 'CN'
      ? `SELECT max(CAST(${key('cnNo')} AS INTEGER)) * 1.0 AS no ${rows} AND instr(data, '"cnNo"')`
      : `SELECT ${docNumber} * 1.0 AS no ${rows} AND ${docNumber} IS NOT NULL
         AND ${key('dir')} IS ${series === 'RV' ? '' : 'NOT'} 'in' ORDER BY ${docNumber} DESC LIMIT 1`
  return tx.query<{ no: number | null }>(sql, ...values)[0]?.no ?? 0
}

import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { nextPaperNo } from '#core/database/documents/familyDocs.ts'
import { highestOf } from '#core/database/documents/lookups.ts'
import { markedNumber, shownAhead } from '#core/database/documents/numberMark.ts'
import { Tx } from '#core/database/Tx.ts'
import type { AgencyBooks, Envelope } from '../../access/record.ts'
import { partyReceipts } from '../../parties/party.ts'
import { supplierPayments } from '../../parties/supplier.ts'
import { posReceipts } from '../counter/posSale.ts'
import { ticketPayments } from '../tickets/ticket.ts'

// A series counts deleted records too, so no number is given twice on one device. Nothing reserves a number across
// devices: two that work offline may give out the same one, and their records are still told apart by id.

/** One more than the highest number ever stored in a field of the family's `lookups`, such as `cn_no`. */
export function nextInSeries<V>(
  books: AgencyBooks,
  family: DocFamily<V>,
  field: string & keyof V,
  among: Partial<Record<string & keyof V, string>> = {},
): number {
  if (books instanceof Tx) return markedNumber(books, highestOf(books, family, field, among) + 1)
  const { rows, deleted } = books.docs.of(family)
  const conditions = Object.entries(among) as [keyof V, unknown][]
  let highest = 0
  for (const records of [rows, deleted])
    for (const record of records)
      if (Number(record[field]) > highest && conditions.every(([name, value]) => record[name] === value))
        highest = Number(record[field])
  return shownAhead(books, highest + 1)
}

/** The `no` that the family's next record will get. */
export const nextRecordNo = <V extends Envelope>(books: AgencyBooks, family: DocFamily<V>): number =>
  books instanceof Tx ? nextPaperNo(books, family, { withDeleted: true }) : nextInSeries(books, family, 'no')

const receiptFamilies: DocFamily<{ rv: number }>[] = [partyReceipts, ticketPayments, posReceipts]
const paymentFamilies: DocFamily<{ pv: number }>[] = [supplierPayments, ticketPayments]

export const nextReceiptNo = (books: AgencyBooks): number =>
  Math.max(...receiptFamilies.map((family) => nextInSeries(books, family, 'rv')))

export const nextPaymentNo = (books: AgencyBooks): number =>
  Math.max(...paymentFamilies.map((family) => nextInSeries(books, family, 'pv')))

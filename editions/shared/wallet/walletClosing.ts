import { type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { decimal, integer, oneOf, text } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayKey } from '#core/formats/dates.ts'
import { halfRupee } from '#core/formats/tolerances.ts'
import { type ChargesTable, storedChargesTable } from './chargesTable.ts'

/** The end of one working day: what the books said and what was counted. */
export const walletClosings = docFamily('ep_accounts', 'ep_close_', {
  kind: text('meta'),
  day: text(),
  expected: decimal(),
  counted: decimal(),
  note: text(),
  /**
   * The books go on from what was counted: an entry with the closing's key holds the difference, as `cash` that was put in or
   * taken out, or as an `expense`. Empty where they go on as they were.
   */
  writtenAs: oneOf('', 'cash', 'expense'),
  /** the cash in hand before the first entry, when the drawer was counted */
  openingCash: decimal(),
  /** up to when the count knows the drawer: `countedUntil` */
  countedAt: integer(),
  /** 0 while the day is open again */
  closedAt: integer(),
})

export type WalletDayClosing = DocOf<typeof walletClosings>

export const isClosed = (closing: WalletDayClosing | undefined): boolean => (closing?.closedAt ?? 0) > 0

/** A closing locks what stood in the books when the drawer was counted. */
export const locks = (table: ChargesTable, closing: WalletDayClosing | undefined, at: number): boolean =>
  table.lockClosedDays && closing !== undefined && at <= closing.closedAt

export const closedDayText = 'Is din ki closing ho chuki hai. Pehle Daily Closing mein din dobara kholein.'

/** Whether an entry of this moment is closed to changes. */
export const isLockedAt = (tx: Tx, at: number): boolean =>
  locks(storedChargesTable(tx), liveDoc(tx, walletClosings, walletClosings.keyOf(dayKey(at))), at)

export const isEvenCount = (size: number): boolean => size < halfRupee

/** "Barabar", "SHORT Rs 20" or "EXTRA Rs 20". */
export function differenceText(difference: number, amountAsText: (amount: number) => string, even = 'Barabar'): string {
  if (isEvenCount(Math.abs(difference))) return even
  return `${difference < 0 ? 'SHORT' : 'EXTRA'} ${amountAsText(Math.abs(difference))}`
}

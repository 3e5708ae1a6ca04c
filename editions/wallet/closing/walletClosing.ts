/*
 * Defines the stored closing of a wallet day and the rules read from it: whether the day is
 * closed, whether its entries are locked, and how the counted cash compares with the expected.
 */
import { type DocOf, docFamily } from '../../../core/database/documents/docFamily.ts'
import { decimal, integer, text } from '../../../core/database/field.ts'
import { halfRupee } from '../../../core/formats/tolerances.ts'
import type { ChargesTable } from '../charges/chargesTable.ts'

/** The end of one working day: what the books said and what was counted. */
export const walletClosings = docFamily('ep_accounts', 'ep_close_', {
  kind: text('meta'),
  day: text(),
  expected: decimal(),
  counted: decimal(),
  note: text(),
  /** 0 while the day is open again */
  closedAt: integer(),
})

export type WalletDayClosing = DocOf<typeof walletClosings>

/**
 * A day without a closing counts as open, and so does a reopened one, whose closedAt is 0.
 */
export const isClosed = (closing: WalletDayClosing | undefined): boolean => (closing?.closedAt ?? 0) > 0

/**
 * Closing alone locks nothing; the charges table must ask for it too.
 */
export const locksItsDay = (table: ChargesTable, closing: WalletDayClosing | undefined): boolean =>
  table.lockClosedDays && isClosed(closing)

export const closedDayText = 'Is din ki closing ho chuki hai. Pehle Daily Closing mein din dobara kholein.'
export const closedTodayText = 'Aaj ki closing ho chuki hai. Pehle Daily Closing mein din dobara kholein.'

/**
 * Expects a size without sign, as any negative number would pass as even.
 */
export const isEvenCount = (size: number): boolean => size < halfRupee

/** "Barabar", "SHORT Rs 20" or "EXTRA Rs 20". */
export function differenceText(difference: number, amountAsText: (amount: number) => string, even = 'Barabar'): string {
  // The sign is dropped for this test and read again below, so -100 becomes SHORT and 100 EXTRA.
  if (isEvenCount(Math.abs(difference))) return even
  return `${difference < 0 ? 'SHORT' : 'EXTRA'} ${amountAsText(Math.abs(difference))}`
}

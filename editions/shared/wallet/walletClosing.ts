import { type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { decimal, integer, text } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayKey } from '#core/formats/dates.ts'
import { halfRupee } from '#core/formats/tolerances.ts'
import { type ChargesTable, storedChargesTable } from './chargesTable.ts'
import { walletTxs } from './walletTx.ts'

/** The end of one working day: what the books said and what was counted. It changes nothing in the books. */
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

export const isClosed = (closing: WalletDayClosing | undefined): boolean => (closing?.closedAt ?? 0) > 0

/** A closed day takes no entry, and none of its entries changes, until it is reopened. */
export const locks = (table: ChargesTable, closing: WalletDayClosing | undefined): boolean =>
  table.lockClosedDays && isClosed(closing)

export const closedDayText = 'Is din ki closing ho chuki hai. Pehle Daily Closing mein din dobara kholein.'

/** Refuses a change of an entry of this moment while its day is locked. */
export function refuseIfLocked(tx: Tx, at: number): void {
  if (locks(storedChargesTable(tx), liveDoc(tx, walletClosings, walletClosings.keyOf(dayKey(at)))))
    refuse(closedDayText)
}

export function deleteWalletTx(tx: Tx, uid: string): void {
  const stored = liveDoc(tx, walletTxs, uid)
  if (!stored) return
  refuseIfLocked(tx, stored.createdAt)
  removeDoc(tx, walletTxs, uid)
}

export const isEvenCount = (size: number): boolean => size < halfRupee

/** "Barabar", "SHORT Rs 20" or "EXTRA Rs 20". */
export function differenceText(difference: number, amountAsText: (amount: number) => string, even = 'Barabar'): string {
  if (isEvenCount(Math.abs(difference))) return even
  return `${difference < 0 ? 'SHORT' : 'EXTRA'} ${amountAsText(Math.abs(difference))}`
}

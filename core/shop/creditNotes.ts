import { type CreditNote, creditNotes, readCreditNoteCode } from '../records/creditNote.ts'
import type { ShopController } from './ShopController.ts'

/** The shop's credit notes, newest first. */
export const creditNotesOf = (shop: ShopController): readonly CreditNote[] =>
  shop.docs.of(creditNotes).toSorted((a, b) => b.createdAt - a.createdAt)

/** The note that a customer names by its code. */
export function findCreditNoteByCode(shop: ShopController, typed: string): CreditNote | undefined {
  const code = readCreditNoteCode(typed)
  return code ? shop.docs.of(creditNotes).find((note) => note.code === code) : undefined
}

import type { Post } from '#core/database/documents/docFamily.ts'
import type { Posting } from './postings.ts'

// Two tallies hold what records ask for less what is there. They are empty while the books are in step, so after a pull
// they name the few records that two devices have changed at once. A key begins with the record's id.

/** The postings that records ask for, less their ledger lines. */
export const unpostedBook = 'jd.unposted'
/** What tickets, groups and suppliers' openings cost, less their purchases. The rest of a key is the supplier. */
export const unboughtBook = 'jd.unbought'

export function expectPostings(post: Post, id: string, postings: readonly Posting[], sign = 1): void {
  for (const { debit, credit, amount } of postings) post(unpostedBook, `${id} ${debit} ${credit}`, sign * amount)
}

export function expectPurchase(post: Post, id: string, supplier: string, cost: number): void {
  if (supplier) post(unboughtBook, `${id} ${supplier}`, cost)
}

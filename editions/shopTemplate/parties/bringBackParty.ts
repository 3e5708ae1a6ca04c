import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { markedKeys, restoreDoc } from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import type { Tx } from '#core/database/Tx.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { BooksKind } from '../BooksKind.ts'
import { accountsOf } from '../records.ts'

/**
 * Money always stands in somebody's khata: called after a write that may have moved the balance of a deleted customer
 * (`cust`) or supplier, it brings him back when something is open again.
 */
export function bringBackParty(tx: Tx, kind: BooksKind, side: string, uid: string): void {
  const isSupplier = side === kind.supplierSide
  const family = isSupplier ? kind.families.suppliers : kind.families.customers
  const stored = uid ? tx.getDoc(family.collection, uid) : undefined
  if (stored?.data.deleted !== true) return
  const { receivable, payable } = accountsOf(kind.prefix)
  // The opening balance left the sum when he was deleted.
  const balance = tally(tx, isSupplier ? payable : receivable, uid) + family.read(stored).opening
  if (isDue(Math.abs(balance))) restoreDoc(tx, family as DocFamily, uid)
}

/** After a pull: others may have sold to a customer whom somebody was deleting. */
export const bringBackParties = (kind: BooksKind) => (tx: Tx) => {
  const { customers, suppliers } = kind.families
  for (const [side, family] of [
    ['cust', customers],
    [kind.supplierSide, suppliers],
  ] as const)
    for (const uid of markedKeys(tx, family as DocFamily)) bringBackParty(tx, kind, side, uid)
}

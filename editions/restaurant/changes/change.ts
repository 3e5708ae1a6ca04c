import { docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { createDoc } from '#core/database/documents/familyDocs.ts'
import { takeTold } from '#core/database/documents/toldChanges.ts'
import { looseInteger, looseText } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { staffAtCounter } from '../staff/staffUser.ts'

/** Who has changed sums and stock that were stored already, so that the owner can ask him. */
export const loggedChanges = docFamily(
  'qd_log',
  'exch_',
  {
    /** of what */
    title: looseText(),
    /** "Total 2,599 > 1,949" */
    text: looseText(),
    by: looseText(),
    at: looseInteger(),
  },
  { tag: 'exch', order: newestFirst('at'), load: 'history' },
)

/** Names the user at work beside what the operation has changed so far. Without such a change it notes nothing. */
export function logChange(tx: Tx, title: string): void {
  const { changes: text } = takeTold(tx)
  if (text) createDoc(tx, loggedChanges, { title, text, by: staffAtCounter(tx).name, at: tx.now })
}

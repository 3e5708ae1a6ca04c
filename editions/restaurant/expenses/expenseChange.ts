import { docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText } from '#core/database/field.ts'

/** Who gave an expense another sum or deleted it, so that the owner can ask him. */
export const expenseChanges = docFamily(
  'qd_log',
  'exch_',
  {
    title: looseText(),
    before: looseDecimal(),
    /** 0 when it was deleted */
    after: looseDecimal(),
    by: looseText(),
    at: looseInteger(),
  },
  { tag: 'exch', order: newestFirst('at'), load: 'history' },
)

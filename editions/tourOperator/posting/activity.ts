import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseText } from '#core/database/field.ts'
import { agencyRecords } from '../access/record.ts'

/** Who did what. An entry is stored in the same transaction as what it describes. */
export const activities = agencyRecords('jd_log', 'act_', {
  /** a short machine word, such as "ticket_add" */
  action: looseText(),
  detail: looseText(),
  user: looseText(),
  dt: looseText(),
})

export type ActivityEntry = DocOf<typeof activities>

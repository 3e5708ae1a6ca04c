/*
 * Defines the staff documents, stored in xk_cfg with ids that start with staff_ and listed by
 * name.
 */
import { alphabetical, type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { looseText, strictFlag } from '#core/database/field.ts'

/**
 * The first entry is what the form preselects for a new member.
 */
export const staffRoles = ['Designer', 'Printer', 'Finishing', 'Counter', 'Delivery']

export const staffMembers = docFamily(
  'xk_cfg',
  'staff_',
  { name: looseText(), phone: looseText(), role: looseText('Designer'), active: strictFlag(true) },
  { tag: 'staff', order: alphabetical('name') },
)

export type PrintStaff = DocOf<typeof staffMembers>

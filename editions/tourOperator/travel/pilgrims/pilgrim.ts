import type { DocOf } from '#core/database/documents/docFamily.ts'
import { looseText, optional, type ValuesOf } from '#core/database/field.ts'
import { type AgencyBooks, agencyRecords, looseFlag, recordsWhere } from '../../access/record.ts'

export const paxTypes = ['Adult', 'Child', 'Infant'] as const

export const visaStatuses = [
  'Passport Received',
  'In Approval',
  'MOFA Generated',
  'Visa Stamped',
  'Voucher Issued',
] as const

const pilgrimFields = {
  name: looseText(),
  /** begins with "TBD-" while only the name is known */
  passport_no: looseText(),
  passport_expiry: looseText(),
  gender: looseText('M'),
  pax_type: looseText(),
  /** none when it was never entered */
  bed_required: optional(looseFlag()),
  nationality: looseText(),
  mofa_no: looseText(),
  visa_no: looseText(),
  pnr: looseText(),
  /** takes the place of the group's code */
  grp_no: looseText(),
  phone: looseText(),
  status: looseText(),
  group_id: looseText(),
  room_type: looseText(),
}

export type PilgrimValues = ValuesOf<typeof pilgrimFields>

/** No money rests on a pilgrim, so a restored backup may bring a deleted one back. */
export const pilgrims = agencyRecords('jd_ord', 'mut_', pilgrimFields, { lookups: ['group_id'], onRestore: 'revive' })

export type Pilgrim = DocOf<typeof pilgrims>

/** In the order in which they were entered. */
export const groupMembers = (books: AgencyBooks, groupId: string): Pilgrim[] =>
  groupId ? recordsWhere(books, pilgrims, 'group_id', groupId).toReversed() : []

/** His own, or else the code of his group. */
export const mutamerGroupNumber = ({ grp_no }: Pilgrim, group?: { code: string }): string =>
  grp_no || (group?.code ?? '')

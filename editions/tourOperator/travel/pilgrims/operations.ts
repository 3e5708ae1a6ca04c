import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { digitsOf } from '#core/formats/texts.ts'
import { findRecord, requireRecord } from '../../access/record.ts'
import {
  addActivity,
  type Batch,
  deleteWithActivity,
  openBatch,
  openSave,
  type SaveAs,
  stampRecord,
} from '../../posting/batch.ts'
import { saveRecordPhoto } from '../../posting/pictures.ts'
import { groups } from '../groups/group.ts'
import { storeGroup } from '../groups/operations.ts'
import { type PilgrimValues, pilgrims, visaStatuses } from './pilgrim.ts'

/** A pilgrim who travels alone gets a group of his own, which keeps his account. */
interface Solo {
  price: number
  paid: number
  departure: string
}

interface Extras {
  /** only for a new pilgrim without a group */
  solo?: Solo
  /** base64 by slot; an empty text removes the picture */
  photos?: Record<string, string | undefined>
}

function soloGroup(batch: Batch, name: string, { price, paid, departure }: Solo): string {
  const values = {
    name: `${name} (SOLO)`,
    leader: name,
    status: 'Active',
    departure_date: departure,
    posting_date: batch.today,
    buy_price: 0,
    sale_price: price,
    description: `Package cost for solo pilgrim: ${name}`,
  }
  return storeGroup(batch, values, '', paid).uid
}

/** Keys that are left out keep their stored values. */
export function saveMutamer(
  tx: Tx,
  values: Partial<PilgrimValues>,
  as: SaveAs = '',
  { solo, photos = {} }: Extras = {},
): string {
  const { batch, stored, repeated } = openSave(tx, pilgrims, as, 'mutamers', 'quick:c')
  if (repeated) return repeated
  const { name = '', passport_no = '' } = { ...stored, ...values }
  if (!name.trim() || !passport_no.trim()) refuse('Passport No aur Pilgrim Name zaroori hain')
  const isSolo = solo && !stored && !values.group_id
  const group_id = isSolo ? soloGroup(batch, name.trim().toUpperCase(), solo) : values.group_id
  if (group_id && group_id !== stored?.group_id) requireRecord(tx, groups, group_id)
  const { uid } = stampRecord(batch, pilgrims, { ...values, group_id }, as)
  for (const [slot, picture] of Object.entries(photos)) saveRecordPhoto(batch, uid, slot, picture)
  addActivity(batch, stored ? 'mutamer_update' : 'mutamer_add', name)
  return uid
}

/** One pilgrim for each line of the text, with a placeholder until his passport is in. Gives their number. */
function quickAddMembers(tx: Tx, groupId: string, text: string): number {
  const batch = openBatch(tx, 'groups:c', 'groups:e', 'mutamers:c')
  const group = requireRecord(tx, groups, groupId)
  const names = text.split('\n').flatMap((line) => line.trim() || [])
  const stamp = digitsOf(batch.now).slice(2)
  for (const [at, name] of names.entries())
    stampRecord(batch, pilgrims, {
      name,
      group_id: groupId,
      passport_no: `TBD-${stamp}-${at + 1}`,
      gender: 'M',
      pax_type: 'Adult',
      bed_required: true,
      status: visaStatuses[0],
      nationality: 'Pakistani',
    })
  addActivity(batch, 'group_quickadd', `${group.name} +${names.length} members`)
  return names.length
}

/** An empty group id takes them out of their groups. Gives the number of those moved. */
function moveMutamers(tx: Tx, ids: readonly string[], groupId: string): number {
  const batch = openBatch(tx, 'mutamers:e')
  const name = groupId && requireRecord(tx, groups, groupId).name
  const live = ids.filter((id) => findRecord(tx, pilgrims, id))
  for (const id of live) stampRecord(batch, pilgrims, { group_id: groupId }, id)
  addActivity(batch, 'mutamer_split', `${live.length} moved to group ${name}`)
  return live.length
}

const deleteMutamer = (tx: Tx, id: string) =>
  deleteWithActivity(openBatch(tx, 'mutamers:d'), pilgrims, id, 'mutamer_del')

export const pilgrimOperations = { writes: { saveMutamer, quickAddMembers, moveMutamers, deleteMutamer } }

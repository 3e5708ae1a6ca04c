import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import {
  type Draft,
  deleteWithActivity,
  openBatch,
  openSave,
  type SaveAs,
  saveWithActivity,
} from '../../posting/batch.ts'
import { saveRecordPhoto } from '../../posting/pictures.ts'
import { bannerSlot, type UmrahPackage, umrahPackages } from './umrahPackage.ts'

/** Keys that are left out keep their stored values, and so does the banner. */
function savePackage(tx: Tx, values: Draft<UmrahPackage>, as: SaveAs = '', banner?: string): string {
  const { batch, stored, repeated } = openSave(tx, umrahPackages, as, 'packages')
  if (repeated) return repeated
  if (!(values.name ?? stored?.name)?.trim()) refuse('Package Name zaroori hai')
  const id = saveWithActivity(batch, umrahPackages, values, as, 'package_save')
  saveRecordPhoto(batch, id, bannerSlot, banner)
  return id
}

function deletePackage(tx: Tx, id: string): void {
  deleteWithActivity(openBatch(tx, 'packages:d'), umrahPackages, id, 'package_del')
}

export const packageOperations = { writes: { savePackage, deletePackage } }

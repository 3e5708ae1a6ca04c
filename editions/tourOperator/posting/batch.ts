import { changedValues, type Doc, type DocFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { createDoc, nextPaperNo, removeDoc } from '#core/database/documents/familyDocs.ts'
import type { Tx } from '#core/database/Tx.ts'
import { formatDate } from '#core/formats/dates.ts'
import { requireAdmin, requireAgencyRight, requireAgencyUser } from '../access/agencyUser.ts'
import { type Envelope, requireRecord } from '../access/record.ts'
import type { AgencyRight, PermissionModule } from '../access/rights.ts'
import { type AgencySettings, agencySettings } from '../access/settings.ts'
import { activities } from './activity.ts'

/** One operation at work. What it writes is readable at once, and is stored together or not at all. */
export interface Batch {
  tx: Tx
  /** the name of the user at work */
  user: string
  /** "yyyy-MM-dd" */
  today: string
  /** "yyyy-MM-dd HH:mm:ss" */
  now: string
}

/** The first line of every operation. Refuses unless the user has one of the rights, is an Admin, or is logged in. */
export function openBatch(tx: Tx, needs: AgencyRight | 'owner' | 'login', ...orElse: AgencyRight[]): Batch {
  const { name } =
    needs === 'owner'
      ? requireAdmin(tx)
      : needs === 'login'
        ? requireAgencyUser(tx)
        : requireAgencyRight(tx, needs, ...orElse)
  return batchBy(tx, name)
}

/** Checks nothing: for what the program writes by itself. */
export function batchBy(tx: Tx, user: string): Batch {
  const now = formatDate(tx.now, 'yyyy-MM-dd HH:mm:ss')
  return { tx, user, today: now.slice(0, 10), now }
}

/**
 * Which record a save means: the id of a stored one, or empty for a new one. A form makes the new record's id when it
 * opens and sends it as `newId`, so that a second press finds the first one's record.
 */
export type SaveAs = string | { newId: string }

/** For a form: the record that it edits, or a new one. Call it once, when the form opens. */
export const saveTarget = (family: DocFamily, stored?: { uid: string }): SaveAs =>
  stored?.uid ?? { newId: family.newId() }

/** What a caller may give of a record. */
export type Draft<V> = Partial<Omit<V, keyof Envelope | 'uid' | 'updatedAt'>>

interface Save<V> {
  batch: Batch
  /** the record before an edit */
  stored?: Doc<V>
  /** the id, when an earlier press has stored this new record: answer it and write nothing */
  repeated?: string
}

/** `openBatch` for a save: asks for the module's create or edit right. A new record may be allowed by other rights too. */
export function openSave<V>(
  tx: Tx,
  family: DocFamily<V>,
  as: SaveAs,
  module: PermissionModule,
  ...alsoCreates: AgencyRight[]
): Save<V> {
  if (typeof as === 'string' && as !== '')
    return { batch: openBatch(tx, `${module}:e`), stored: requireRecord(tx, family, as) }
  const batch = openBatch(tx, `${module}:c`, ...alsoCreates)
  return { batch, repeated: as === '' ? undefined : tx.getDoc(family.collection, as.newId)?.uid }
}

const stampedKeys = new Set(
  'uid updatedAt no created_at created_by updated_at deleted deletedAt deleted_at deleted_by'.split(' '),
)

const ownValues = <V>(values: object) =>
  Object.fromEntries(Object.entries(values).filter(([key, value]) => value !== undefined && !stampedKeys.has(key))) as V

/**
 * Stores a new record with its running number, or those of the values that differ from the stored record, and gives the
 * record as it is now. Envelope keys among the values are ignored, so a stored record can be spread into them.
 */
export function stampRecord<V extends Envelope>(
  batch: Batch,
  family: DocFamily<V>,
  values: NoInfer<Draft<V>>,
  as: SaveAs = '',
): Doc<V> {
  const { tx, now, user } = batch
  if (typeof as === 'string' && as !== '')
    return overwriteRecord(batch, family, changedValues(requireRecord(tx, family, as), ownValues<Doc<V>>(values)), as)
  const stamp = { no: nextPaperNo(tx, family, { withDeleted: true }), created_at: now, created_by: user }
  return createDoc(tx, family, { ...ownValues<V>(values), ...stamp }, as === '' ? undefined : as.newId)
}

/**
 * An edit that writes all the values, changed or not. For a record that is posted anew at each edit: of two devices'
 * edits the later one then holds as a whole, like its ledger line.
 */
export function overwriteRecord<V extends Envelope>(
  { tx, now }: Batch,
  family: DocFamily<V>,
  values: NoInfer<Draft<V>>,
  id: string,
): Doc<V> {
  upsertDoc(tx, family.write({ ...ownValues<V>(values), updated_at: now }, id))
  return requireRecord(tx, family, id)
}

/** Takes a record out of every list and sum, and gives it as it was; none when it was gone already. */
export const softDelete = <V>({ tx, now, user }: Batch, family: DocFamily<V>, id: string): Doc<V> | undefined =>
  removeDoc(tx, family, id, { deleted_at: now, deleted_by: user })

/** Notes what was done. */
export function addActivity(batch: Batch, action: string, detail: string): void {
  stampRecord(batch, activities, { action, detail, user: batch.user, dt: batch.now })
}

/** Saves a record that posts nothing, and gives its id. The entry's detail is the record's name unless one is given. */
export function saveWithActivity<V extends Envelope & { name: string }>(
  batch: Batch,
  family: DocFamily<V>,
  values: NoInfer<Draft<V>>,
  as: SaveAs,
  action: string,
  detail?: string,
): string {
  if (typeof as !== 'string' && liveDoc(batch.tx, family, as.newId)) return as.newId
  const record = stampRecord(batch, family, values, as)
  addActivity(batch, action, detail ?? record.name)
  return record.uid
}

/** Deletes a record that has posted nothing. */
export function deleteWithActivity<V extends { name: string }>(
  batch: Batch,
  family: DocFamily<V>,
  id: string,
  action: string,
): void {
  const record = softDelete(batch, family, id)
  if (record) addActivity(batch, action, record.name)
}

/** Merges keys into the settings. The caller has checked that the user may change them. */
export function writeSettings(batch: Batch, values: Draft<AgencySettings>): void {
  upsertDoc(batch.tx, agencySettings.write(values))
  addActivity(batch, 'settings', Object.keys(values).join(', '))
}

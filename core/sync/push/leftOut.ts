import type { Fields } from '../../database/documents/collections.ts'
import { isOnce, type SyncWrite } from '../protocol.ts'
import type { ApiCall } from '../pull/fetchChanges.ts'
import { missingOf } from './fullPush.ts'

/** What becomes of a press that another device has made first. */
export interface LeftOut {
  /** the records that only this press has made: they are nowhere else, and have to go here */
  made: SyncWrite[]
  /** the receiver's revision from which on the others have to be read again */
  since: number
  /** Older receivers cannot tell another device's press from this one, sent a second time. */
  isCertain: boolean
}

const makesRecord = ({ col, set, creates }: SyncWrite) => creates || col === 'sale_items' || Boolean(set?.billNumber)

/** Undefined when the receiver took the press. */
export async function leftOutBy(
  call: ApiCall,
  opKey: string,
  writes: readonly SyncWrite[],
  answers: readonly Fields[],
): Promise<LeftOut | undefined> {
  const refusals = answers.filter(({ duplicate }) => duplicate === true)
  if (!isOnce(opKey) || refusals.length === 0) return undefined
  const made = await missingOf(call, writes.filter(makesRecord))
  const revs = refusals.flatMap(({ kept }) => (typeof kept === 'number' && kept > 0 ? kept : []))
  return { made, since: Math.min(...revs), isCertain: refusals.some(({ leftOut }) => leftOut === true) }
}

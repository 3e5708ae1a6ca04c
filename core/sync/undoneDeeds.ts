import { docFamily, newestFirst } from '../database/documents/docFamily.ts'
import { upsertDoc, wasRemoved } from '../database/documents/documents.ts'
import { integer, text } from '../database/field.ts'
import { installId } from '../database/installId.ts'
import type { Tx } from '../database/Tx.ts'
import type { SyncWrite } from './protocol.ts'

/**
 * What two counters did before they had heard of each other, and people have to settle. Most of it counts once, see
 * `onlyOnce`, and the receiver that left out the rest writes this down. It stands in all devices' alerts until somebody has
 * seen to it.
 */
export const undoneDeeds = docFamily(
  'offers',
  'ud_',
  {
    /** "Bill 7-00012 ki wapsi, Rs 1,000" */
    deed: text(),
    at: integer(),
    /** the key of the press that was left out, which begins with that of its device; none where both count */
    by: text(),
  },
  { load: 'history', onRestore: 'keep', order: newestFirst('at') },
)

export function noteOfDeed(by: string, deed: string, at: number): SyncWrite {
  const id = undoneDeeds.keyOf(by.replaceAll(/\W/g, '_').slice(0, 150))
  const set = { uid: id, deed, at, by, deleted: false, updatedAt: at }
  return { col: undoneDeeds.collection as SyncWrite['col'], id, set, onlyIfMissing: true }
}

/** Both count. Many devices find that out, some of them days later: people are told once, and no more when they have seen to it. */
export function noteBoth(tx: Tx, key: string, deed: string): void {
  const { collection, keyOf, write } = undoneDeeds
  const uid = keyOf(key)
  if (tx.getDoc(collection, uid) || wasRemoved(tx, collection, uid)) return
  upsertDoc(tx, write({ deed, at: tx.now }, uid), true)
}

const toldKey = 'undone_deeds_told'

/** What was left out of this device's own presses, each of them once. */
export function deedsToTell(tx: Tx): string[] {
  const device = `op:${installId(tx)}:`
  const told = Number(tx.getPreference(toldKey) ?? 0)
  const news = tx
    .listDocs(undoneDeeds.collection, undoneDeeds.prefix)
    .map(undoneDeeds.read)
    .filter(({ by, at }) => by.startsWith(device) && at > told)
  if (news.length > 0) tx.setPreference(toldKey, Math.max(...news.map(({ at }) => at)))
  return news.map(({ deed }) => deed)
}

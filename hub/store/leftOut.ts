import { isRemoved } from '#core/database/documents/collections.ts'
import { noMarks } from '#core/sync/marks.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { addToTotal, onceTotal } from '#core/sync/totals.ts'
import { readBudget } from '../api/requestLimits.ts'
import type { HubStore } from './HubStore.ts'
import { advanceTo } from './history.ts'
import { isEnded, isThere } from './mergeWrite.ts'
import { readDocument, storeDocument } from './storedDocuments.ts'
import { changeOfDevice, noWriters } from './writers.ts'

/*
 * What can be done once comes under a key that all devices make alike: see `onceKey`. Whoever comes second has changed its
 * own books already, and perhaps those of its Main device. Here nothing is changed, but what its press has touched gets a
 * new revision, so that all read it again; what only that press has made is removed; and a note tells people.
 */

/** Stands for the device that has removed what a press had made which was left out. */
const nobody = '-'

/** Whether somebody else has ended the record that a press was to end, by a press of another kind or version. */
export function isGone(store: HubStore, opKey: string, batch: readonly SyncWrite[], by: string): boolean {
  const ended = batch.find(({ id, set }) => set && opKey.startsWith(`once:${id}@`))
  if (!ended) return false
  const { data = {}, writers, marks } = readDocument(store, ended.col, ended.id)
  if (!isEnded(data)) return false
  // Where somebody's data has brought the end, only its marks tell whose it was.
  const [, sender] = (isRemoved(data) ? marks.edits.removed : marks.edits.isReturned) ?? []
  const endedBy = writers.removedBy ?? (sender || undefined)
  return endedBy !== undefined && endedBy !== changeOfDevice(by)?.device
}

/**
 * The key of what the same device can do next to the record that a press, which was left out, was to end. The second part of a
 * return goes on from the first: without that one it would give back more than was sold.
 */
export const keyAfter = (opKey: string, by: string): string =>
  `${opKey.slice(0, opKey.lastIndexOf('@'))}@${by.split(':')[3]}`

const makesRecord = ({ col, set, creates }: SyncWrite) => creates || col === 'sale_items' || Boolean(set?.billNumber)

/**
 * Gives the lowest of the new revisions. The note is stored the first time that a press is left out. Unless somebody's same press
 * counts here, it stands in the totals with nothing, later than with whoever has counted it: so it counts nowhere once the two meet.
 */
export function leaveOut(store: HubStore, batch: readonly SyncWrite[], opKey: string, note?: SyncWrite): number {
  const first = store.rev + 1
  let rev = first
  if (note)
    storeDocument(store, note.col, note.id, { data: note.set, rev: rev++, writers: noWriters(), marks: noMarks() })
  const budget = readBudget()
  for (const write of batch) {
    const { col, id } = write
    const stored = readDocument(store, col, id, budget)
    const removed = {
      data: { uid: id, deleted: true },
      writers: { whole: { [nobody]: 0 }, keys: {}, removedBy: nobody },
      marks: noMarks(),
    }
    const [name, time] = onceTotal(opKey, write.by ?? '')
    const totals = write.inc ? addToTotal(stored.marks.totals, name, {}, time + 1) : stored.marks.totals
    const marks = { ...stored.marks, totals }
    if (!isThere(col, stored.data) && makesRecord(write)) storeDocument(store, col, id, { ...removed, rev: rev++ })
    else if (stored.data || write.inc)
      storeDocument(store, col, id, { ...stored, data: stored.data ?? {}, marks, rev: rev++ })
  }
  advanceTo(store, rev - 1)
  return first
}

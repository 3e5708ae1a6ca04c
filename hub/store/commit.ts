import type { CommitAnswer, SyncWrite } from '#core/sync/protocol.ts'
import { noteOfDeed } from '#core/sync/undoneDeeds.ts'
import { readBudget } from '../api/requestLimits.ts'
import { withoutOlder } from './fieldEdits.ts'
import type { HubStore } from './HubStore.ts'
import { advanceTo, lastCommit } from './history.ts'
import { isGone, keyAfter, leaveOut } from './leftOut.ts'
import { mergeWrite, withoutUnchanged } from './mergeWrite.ts'
import { addToOutbox } from './outbox.ts'
import { withMarks } from './recordMarks.ts'
import { asBefore, placeOf, withBefore, withoutJoined } from './recordTotals.ts'
import { checkCounts, inOwnTime, withCounts } from './stockCounts.ts'
import { checkRepeatedReads, readDocument, storeDocument } from './storedDocuments.ts'
import { badRequest, validateWrites } from './validateWrites.ts'
import { changeOfDevice, isLate } from './writers.ts'

/** Applies a device's batch once, completely or not at all. A fresh one takes the place of everything stored. */
export function commit(store: HubStore, writes: unknown, opKey = '', isFresh = false): CommitAnswer {
  if (opKey.length > 200) throw badRequest('Invalid writes.')
  const batch = validateWrites(writes)
  if (!isFresh) checkRepeatedReads(store, batch)
  checkCounts(store, batch)
  const { database } = store
  const by = batch[0]?.by
  // A change that was too large for one batch has parts: "once:bill@0:a".
  const ownKey = by ? [by, ...opKey.split(':').slice(2)].join(':') : opKey
  const { rev } = store
  const answer = store.tx((): CommitAnswer => {
    if (ownKey && isApplied(store, ownKey)) {
      const budget = readBudget()
      return {
        ok: true,
        duplicate: true,
        ...keptFrom(batch.map(({ col, id }) => readDocument(store, col, id, budget).rev)),
      }
    }
    const noteKey = `note:${ownKey}`
    const wasLeftOut = isApplied(store, noteKey)
    if (by && (wasLeftOut || isApplied(store, opKey) || isGone(store, opKey, batch, by))) {
      const note = noteOfDeed(ownKey, batch[0].deed ?? '', store.now())
      const kept = leaveOut(store, batch, opKey, wasLeftOut ? undefined : note)
      noteApplied(store, [noteKey, keyAfter(opKey, by)])
      if (store.forwards && !wasLeftOut) addToOutbox(store, noteKey, [note])
      return { ok: true, duplicate: true, kept }
    }
    // What had been done once may now have to be done again.
    if (isFresh)
      for (const rows of ['docs', "applied_ops WHERE op_key GLOB 'once:*'"]) database.all(`DELETE FROM ${rows}`)
    const { kept, counted } = applyWrites(store, batch, opKey)
    noteApplied(store, [opKey, ownKey])
    if (counted.length > 0 && store.forwards) addToOutbox(store, opKey, counted)
    return { ok: true, rev: store.rev, count: batch.length, ...keptFrom(kept) }
  })
  if (store.rev !== rev) store.changed()
  return answer
}

const isApplied = ({ database }: HubStore, key: string) =>
  database.all('SELECT 1 FROM applied_ops WHERE op_key = ?', key).length > 0

function noteApplied(store: HubStore, keys: readonly string[]): void {
  // A clock that has lost its years for a day would make the keys look old enough to be forgotten.
  const at = Math.max(store.now(), lastCommit(store).at)
  for (const key of keys)
    if (key) store.database.all('INSERT OR IGNORE INTO applied_ops (op_key, at) VALUES (?, ?)', key, at)
}

interface Applied {
  /** the revisions of the documents that did not take over all that was written */
  kept: number[]
  /** the writes for the next store */
  counted: SyncWrite[]
}

function applyWrites(store: HubStore, batch: SyncWrite[], key: string): Applied {
  const change = changeOfDevice(batch[0]?.by ?? key)
  const kept: number[] = []
  const counted: SyncWrite[] = []
  const budget = readBudget()
  let { rev } = store
  for (const sent of batch) {
    const { col, id } = sent
    const { data, marks, writers, rev: storedRev } = readDocument(store, col, id, budget)
    const place = change && placeOf(sent, change, key)
    const { data: stored, totals } = asBefore({ data, totals: marks.totals }, sent, place)
    const known = { ...marks, totals }

    // Each step leaves out what has been counted, joined, overtaken or stored already.
    const moved = withCounts(store, inOwnTime(store, sent), stored, change)
    const added = withoutJoined(moved, totals, place)
    const latest = withoutOlder(store, added, known.edits, change)
    const taken = withoutUnchanged(latest, stored, writers, change)

    const wasLate = taken.set !== undefined && isLate(writers, change)
    const merged = mergeWrite(stored, taken, writers, change)
    const marked = withMarks(store, { stored, known, merged, sent, taken, writers, change, place })
    if (marked) storeDocument(store, col, id, { ...marked, rev: ++rev, writers })
    if (!marked || wasLate || (sent.joins && stored)) kept.push(marked ? rev : storedRev)

    // Where a change was left out, the total has it already, and does not say what came before it.
    if (!sent.joins) counted.push(added === moved ? withBefore(sent, totals, place) : sent)
    // It may have come in parts. What it has not changed here needs to be sent to nobody.
    else if (marked) counted.push({ ...sent, set: marked.data, marks: marked.marks })
  }
  advanceTo(store, rev)
  return { kept, counted }
}

const keptFrom = (revs: number[]) => (revs.length > 0 ? { kept: Math.min(...revs) } : {})

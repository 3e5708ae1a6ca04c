import type { Fields } from '#core/database/documents/collections.ts'
import { asMarks, laterEdits, type Marks } from '#core/sync/marks.ts'
import type { SyncWrite } from '#core/sync/protocol.ts'
import { sumsOf } from '#core/sync/syncedRecords.ts'
import { mergeTotals, withoutDecided, withoutOld } from '#core/sync/totals.ts'
import { joinFields, noteEdits } from './fieldEdits.ts'
import type { HubStore } from './HubStore.ts'
import { isThere } from './mergeWrite.ts'
import { asJoined, countChange, joinFigures, type Place, withoutDouble } from './recordTotals.ts'
import { type DeviceChange, noteBrought, type Writers } from './writers.ts'

/** A write, with the record before and after it. */
interface Written {
  stored?: Fields
  known: Marks
  /** none: the write is ignored */
  merged?: Fields
  /** as it was sent, and what this store has taken of it */
  sent: SyncWrite
  taken: SyncWrite
  writers: Writers
  /** none: it is part of an upload */
  change?: DeviceChange
  place?: Place
}

interface Marked {
  data: Fields
  marks: Marks
}

/** Brings a record's marks up to date with a write, and joins its two versions where that brings one. None: nothing is new. */
export function withMarks(store: HubStore, written: Written): Marked | undefined {
  const { stored, known, merged, sent, taken, writers, change, place } = written
  const { col, marks, joins } = sent
  if (joins && isThere(col, stored)) return joinVersions(store, written)
  if (!merged) return undefined
  const brought = asMarks(marks)
  if (!change) noteBrought(writers, laterEdits(brought.edits, known.edits))
  const edits =
    marks && !change
      ? { ...known.edits, ...laterEdits(brought.edits, known.edits) }
      : noteEdits(store, taken, { stored, merged, known: known.edits }, writers, change)
  const totals =
    place && sumsOf(col).length > 0
      ? countChange({ stored, merged, known: known.totals }, sent, place)
      : mergeTotals(known.totals, asJoined(brought.totals))
  const hadChangesOnly = !change && stored && !isThere(col, stored)
  const data = hadChangesOnly ? withoutDouble(sumsOf(col), merged, known.totals, brought.totals) : merged
  return { data, marks: { totals, edits } }
}

function joinVersions({ forwards }: HubStore, { stored = {}, known, sent, writers }: Written): Marked | undefined {
  const { col, set = {} } = sent
  const brought = asMarks(sent.marks)
  const later = laterEdits(brought.edits, known.edits)
  const fields = joinFields(col, stored, known.edits, set, brought.edits)
  // Which of two presses counts is the internet server's to say.
  const news = forwards ? brought.totals : withoutDecided(brought.totals, known.totals)
  const totals = mergeTotals(known.totals, news)
  const versions = [
    { data: stored, totals: known.totals },
    { data: set, totals: brought.totals },
  ] as const
  const figures = totals === known.totals ? undefined : joinFigures(sumsOf(col), ...versions, totals)
  if (!fields && !figures) return undefined
  if (fields) noteBrought(writers, later)
  return {
    data: { ...(fields ?? stored), ...figures },
    marks: {
      // What takes the place of a copy's figures has all that its sender knew to be in them.
      totals: figures ? asJoined(withoutOld(totals)) : known.totals,
      edits: { ...known.edits, ...later },
    },
  }
}

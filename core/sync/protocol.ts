import type { Collection, Fields, OnlyFrom } from '../database/documents/collections.ts'
import type { Marks } from './marks.ts'

/*
 * What the page, the shop's Main device and the internet server say to each other. All three speak the same actions
 * (`ping`, `commit`, `pull`, `sync`, `missing`, `wait`), so a device can send its changes to either without knowing the difference.
 */

/** One change of one document. */
export interface SyncWrite {
  col: Collection
  id: string
  /** Fields to store; those not named keep their value. */
  set?: Fields
  /** Numbers to add, so that what several devices sell or lend adds up. */
  inc?: Record<string, number>
  /** Somebody has counted a shelf, and so many pieces lay there. `inc` has what that adds by the sender's own books. */
  counted?: number
  /** How many milliseconds ago the change was made: no two clocks are the same. */
  age?: number
  /** To which series of its device a change in figures belongs: see `Totals`. */
  series?: number
  /** The write makes a record, with its first figures in `inc`, or a document of whose removal the sender has not heard. */
  creates?: true
  /** The fields of `set` that the user changed: a receiver that has the record takes only these. */
  changed?: string[]
  /** Who is in the figures of `set`, and how old its fields are. With `series`: what that had come to before. */
  marks?: Partial<Marks>
  /** With `onlyIfMissing`: a receiver that has the record takes from `set` what is later or missing there. The `marks` tell. */
  joins?: true
  /** Leaves a document alone that the receiver already has. */
  onlyIfMissing?: true
  /** With `onlyIfMissing`: a removed document counts as missing. */
  revive?: true
  /** `set` is the whole document: nothing of the stored one stays. */
  whole?: true
  /**
   * `set` has only the keys that the user changed. A removed document stays removed, and a receiver that lacks the
   * document refuses with `missingDocument`.
   */
  edit?: true
  /**
   * For lists whose elements carry an `id`, by key: the elements that the user added, changed or removed. The receiver
   * takes only these from `set`; one that does not know this field takes the whole list.
   */
  items?: Record<string, string[]>
  onlyFrom?: OnlyFrom
  /** Keys that an edit removes. They are null in `set`, for receivers that do not know this field. */
  unset?: string[]
  /** The whole document, added to an edit after that refusal. */
  base?: Fields
  /** Where the batch goes under a key that any device may use, see `onceKey`: the sender's own key. */
  by?: string
  /** What was done, with its sum: for people, in case somebody else had done it before. */
  deed?: string
}

export const missingDocument = 'missing_document'

/** How long the internet server holds a `wait` request open when nothing changes: less than proxies on the way do. */
export const serverWaitMilliseconds = 25_000

/** A receiver applies each `opKey` once and answers every later copy with success. */
export interface CommitRequest {
  opKey: string
  writes: SyncWrite[]
  /** Deletes all stored documents first. Set on the first batch of an upload that replaces everything. */
  fresh?: true
}
export type CommitAnswer = ({ ok: true; rev: number; count: number } | { ok: true; duplicate: true }) & {
  /**
   * The lowest revision among the documents that the batch left as they were: a sender that applied it to its own copy
   * has to read them from there on.
   */
  kept?: number
}

/** `rev` is the receiver's own count of changes: order never depends on the clock of a device. */
export interface PulledDoc {
  id: string
  rev: number
  data: Fields
  marks?: Fields
}
export interface CollectionPage {
  last: number
  more: boolean
  docs: PulledDoc[]
  /** From a Main device: up to which of the internet server's revisions it knows this collection. */
  upstream?: number
}

export type Cursors = Partial<Record<Collection, number>>
export interface SyncRequest {
  /** The receiver's revision as last seen; 0 asks it to compare every cursor. */
  rev: number
  /** Only the collections named here are answered. */
  cursors: Cursors
  limit?: number
  /** The goods without their photos, which make up most of a shop. The answer says whether it has left any out. */
  withoutPhotos?: true
}
export type SyncAnswer =
  | { ok: true; rev: number; changed: false }
  | {
      ok: true
      rev: number
      changed: true
      more: boolean
      cols: Partial<Record<Collection, CollectionPage>>
      withoutPhotos?: true
    }

/** Which of these documents the receiver has not got. */
export interface MissingRequest {
  ids: [col: Collection, id: string][]
}
/** `missing` has the numbers of the ids in the request. */
export interface MissingAnswer {
  ok: true
  missing: number[]
}

/**
 * A `sync` or `commit` answer carries the store's name as `store`. A request that sends it back is refused with this error
 * when another store has taken its place, because the caller's cursors mean nothing there.
 */
export const otherStore = 'other_store'

/** Every answer but a success. `error` is for the program, `message` for the user. */
export interface RefusedAnswer {
  ok: false
  error: string
  message: string
}

/** A cursor kept beside those of the collections: the receiver's revision when everything had been read. */
export const revCursor = '__rev'

/**
 * At most this much travels in one request or answer; photos lie inside records, so counting them is not enough. It takes
 * ten seconds over a slow line, and stays below the megabyte that web servers in front of ours usually let through.
 */
export const maxBatchWrites = 300
export const maxBatchBytes = 500_000
/** A larger batch is sent in parts. */
export const maxRequestBytes = 1_000_000
/** A receiver refuses a commit with more. */
export const maxCommitWrites = 1000
export const pageSize = 1000

/** The key of one outbox row: the same however often the row is sent. */
export const outboxKey = (installId: string, rowId: number, createdAt: number) =>
  `op:${installId}:${rowId}:${createdAt}`

/**
 * How the keys of an upload of everything begin; `batchWrites` gives what follows. A first upload only fills what is
 * missing elsewhere; a restored backup also changes what is there.
 */
export const uploadKey = (kind: 'first' | 'replace', installId: string, startedAt: number) =>
  `${kind === 'first' ? 'all' : 'put'}:${installId}:${startedAt}`
export const isFirstUpload = (opKey: string) => opKey.startsWith('all:')

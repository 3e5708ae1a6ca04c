import { type DocFamily, type DocWrite, defaultRestoreRule, isLive } from '#core/database/documents/docFamily.ts'
import { upsertDoc, wasRemoved } from '#core/database/documents/documents.ts'
import { asMap, type DataMap, isMap, looseInteger, looseText, parseMap } from '#core/database/field.ts'
import type { Tx } from '#core/database/Tx.ts'
import { ownerLoginKeys } from '#core/kinds.ts'

const docsPerPiece = 2_000
/** Photos are documents too, so a piece is also bounded by its size. */
const bytesPerPiece = 4_000_000

/**
 * The documents of a collection that follow a key, marked ones included, as the members of a JSON list. `last` is the
 * key to go on from, and missing when nothing was left.
 */
export function backupPiece(tx: Tx, collection: string, after: string): { json: string; last?: string } {
  const sizes = tx.query<{ uid: string; bytes: number }>(
    'SELECT uid, octet_length(data) AS bytes FROM docs WHERE col = ? AND uid > ? ORDER BY uid LIMIT ?',
    collection,
    after,
    docsPerPiece,
  )
  let total = 0
  let last: string | undefined
  for (const { uid, bytes } of sizes) {
    last = uid
    total += bytes
    if (total >= bytesPerPiece) break
  }
  if (last === undefined) return { json: '' }
  const [{ json }] = tx.query<{ json: string }>(
    `SELECT group_concat('{"uid":' || json_quote(uid) || ',"data":' || iif(json_valid(data), data, '{}') || '}') AS json
     FROM docs WHERE col = ? AND uid > ? AND uid <= ?`,
    collection,
    after,
    last,
  )
  return { json, last }
}

export type BackupDoc = Required<Pick<DocWrite, 'collection' | 'uid' | 'data'>>

export interface BackupFile {
  business: string
  /** the email of the account that it is of */
  account: string
  at: number
  /** all entries of the file, also those that cannot be restored */
  count: number
  docs: BackupDoc[]
  /** the whole file, for a kind that keeps more in it */
  content: DataMap
}

/** Reads a backup file; none when it is damaged or of another kind. */
export function readBackupFile(text: string, marker: string, collections: readonly string[]): BackupFile | undefined {
  const content = parseMap(text)
  if (content.app !== marker) return undefined
  const lists = Object.entries(asMap(content.docs)).filter((entry): entry is [string, unknown[]] =>
    Array.isArray(entry[1]),
  )
  const docs = lists
    .filter(([collection]) => collections.includes(collection))
    .flatMap(([collection, entries]) =>
      entries.flatMap((entry) => {
        const { uid, data } = asMap(entry)
        return typeof uid === 'string' && uid !== '' && isMap(data) ? [{ collection, uid, data }] : []
      }),
    )
  const count = lists.reduce((sum, [, entries]) => sum + entries.length, 0)
  const [business, account] = [content.business, content.account].map((text) => looseText().read(text))
  return { business, account, at: looseInteger().read(content.at), count, docs, content }
}

const noLongerDeleted = { deleted: false, deletedAt: undefined, deleted_at: undefined }

/**
 * Brings documents of a backup back, as their families' `onRestore` says. Names, rates and settings are again what they were.
 * What moves stock or money stays as it was put right since; a backup that knows more than the shop is followed there, too.
 * Answers how many are now as in the backup.
 */
export function restoreDocs(tx: Tx, docs: readonly BackupDoc[]): number {
  return docs.filter((doc) => restoreDoc(tx, doc)).length
}

function restoreDoc(tx: Tx, { collection, uid, data }: BackupDoc): boolean {
  const { onRestore = defaultRestoreRule(collection), keptOnRestore = [] } = tx.families.of(collection, uid) ?? {}
  const stored = tx.getDoc(collection, uid)
  const updatedAt = looseInteger().read(data.updatedAt) || undefined
  if (!stored) {
    const isGone = wasRemoved(tx, collection, uid)
    if (isGone && onRestore === 'keep') return false
    // what another device has made of it meanwhile is newer
    upsertDoc(tx, { collection, uid, data, updatedAt }, !isGone)
    return true
  }
  const comesBack = !isLive(stored) && data.deleted !== true
  if (updatedAt === stored.updatedAt && !comesBack) return true
  const isMaster = onRestore === 'overwrite' || keptOnRestore.length > 0
  const isRevived = comesBack && onRestore === 'revive'
  if (!isMaster && !isRevived && stored.updatedAt >= (updatedAt ?? 0)) return false
  // They are one thing, such as the owner's login: in a new shop, which has none of them yet, it is as in the backup.
  const kept = keptOnRestore.some((key) => key in stored.data) ? keptOnRestore : []
  const restored = Object.entries(data).filter(([key]) => !kept.includes(key))
  const back = comesBack && { ...noLongerDeleted, restoredAt: tx.now }
  upsertDoc(tx, { collection, uid, data: { ...Object.fromEntries(restored), ...back }, updatedAt })
  return true
}

/** Whether the shop has staff logins (their keys begin with `users`), or a password or PIN of its owner. */
function hasLogins(tx: Tx, collection: string, users?: string): boolean {
  const settings = tx.getDoc(collection, 'set_main')?.data
  if (settings && ownerLoginKeys(collection).some((key) => settings[key])) return true
  return users !== undefined && tx.listDocs(collection, users).some(isLive)
}

/** The documents without those that decide who gets in: a dismissed user may be among them, and a forgotten password. */
export const withoutLogins = (docs: readonly BackupDoc[], users?: Pick<DocFamily, 'has'>): BackupDoc[] =>
  docs
    .filter((doc) => !users?.has(doc))
    .map((doc) => {
      const keys = doc.uid === 'set_main' ? ownerLoginKeys(doc.collection) : []
      return { ...doc, data: Object.fromEntries(Object.entries(doc.data).filter(([key]) => !keys.includes(key))) }
    })

export const backupOperations = { writes: { restoreDocs }, reads: { backupPiece, hasLogins } }

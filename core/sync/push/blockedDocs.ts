import type { SyncWrite } from '../protocol.ts'

/**
 * Documents with a refused change, by `collection/id`; true when that change sets fields. Later changes to them wait, so
 * that each document's changes arrive in order. Increments may overtake other increments.
 */
export type BlockedDocs = Record<string, boolean>

export function block(blocked: BlockedDocs, writes: readonly SyncWrite[]): void {
  for (const { col, id, set } of writes) blocked[`${col}/${id}`] ||= set !== undefined
}

export const isBlocked = (blocked: BlockedDocs, writes: readonly SyncWrite[]): boolean =>
  writes.some(({ col, id, set }) => {
    const earlier = blocked[`${col}/${id}`]
    return earlier !== undefined && (earlier || set !== undefined)
  })

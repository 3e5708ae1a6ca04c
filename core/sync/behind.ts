import type { SyncWrite } from './protocol.ts'

/**
 * Documents of which an earlier change was refused, as `collection/id`, and whether that change sets fields. Later ones
 * wait for it, so that the changes of each document arrive in their order; additions among themselves need none.
 */
export type Behind = Record<string, boolean>

export function leaveBehind(behind: Behind, writes: readonly SyncWrite[]): void {
  for (const { col, id, set } of writes) behind[`${col}/${id}`] ||= set !== undefined
}

export const mustWait = (behind: Behind, writes: readonly SyncWrite[]): boolean =>
  writes.some(({ col, id, set }) => {
    const earlier = behind[`${col}/${id}`]
    return earlier !== undefined && (earlier || set !== undefined)
  })

import { isMap } from '../database/field.ts'

/**
 * Where a store stood when it gave a `commit` or `sync` answer. The caller sends the last one back as `position`, and is
 * refused with `rolledBack` when the store has since been put back to an older copy, or another one has taken its place.
 */
export interface Position {
  /** the store's id, which a copy of it shares */
  store: string
  rev: number
  /** the store's time at that revision */
  at: number
}

export const rolledBack = 'rolled_back'

export const readPosition = (value: unknown): Position | undefined =>
  isMap(value) && typeof value.store === 'string' && Number.isFinite(value.rev) && Number.isFinite(value.at)
    ? (value as unknown as Position)
    : undefined

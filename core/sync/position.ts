import { isMap } from '../database/field.ts'

/**
 * Where a store stood when it gave a `commit` or `sync` answer. The caller sends the last one back as `position`, and is
 * refused with `rolledBack` when the store has since been put back to an older copy.
 */
export interface Position {
  /** the store's id, which a copy of it shares */
  store: string
  rev: number
  /** the store's time at that revision */
  at: number
  /** from the desktop program's own server, which no other device uses */
  isOwn?: true
  /** how the store calls itself in `Totals`; one of the last release has none */
  countsAs?: string
  /** from a Main device: its own positions at the internet server */
  upstream?: Recovery
}

export const rolledBack = 'rolled_back'

/** What a device had of a store before that was put back. It goes with each write that sends the data again. */
export interface Recovery {
  /** the position at the end of its last complete pull */
  seen: Position
  /** the position in the last answer that it got */
  last: Position
}

export const readPosition = (value: unknown): Position | undefined =>
  isMap(value) && typeof value.store === 'string' && Number.isFinite(value.rev) && Number.isFinite(value.at)
    ? (value as unknown as Position)
    : undefined

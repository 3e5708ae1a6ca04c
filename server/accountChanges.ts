import { Signal } from '#core/shop/Signal.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { serverWaitMilliseconds } from '#core/sync/protocol.ts'
import { type Changes, waitForChange } from '#hub/api/waitForChange.ts'

/** A shop has a few devices, each with one request. Whoever holds more open gets no answer from waiting. */
export const maxWaiting = 30

/**
 * Tells the devices of an account at once when something has changed. It is kept beside the stores, so that a device that
 * only waits opens none.
 */
export function accountChanges(now: () => number) {
  const accounts = new Map<string, Changes & { waiting: number }>()
  const of = (id: string) => {
    // A counter of an earlier run is never taken for one of this run.
    const changes = accounts.get(id) ?? { changeCounter: now(), changes: new Signal(), waiting: 0 }
    accounts.set(id, changes)
    return changes
  }
  return {
    note(id: string): void {
      const account = of(id)
      account.changeCounter++
      account.changes.emit()
    },
    async wait(id: string, seen: unknown): Promise<object> {
      const account = of(id)
      if (account.waiting >= maxWaiting) throw new ApiError(429, 'too_many', 'Bohat zyada devices intezar mein hain.')
      account.waiting++
      try {
        return await waitForChange(account, seen, serverWaitMilliseconds)
      } finally {
        account.waiting--
      }
    },
  }
}

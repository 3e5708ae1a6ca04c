import { setImmediate } from 'node:timers/promises'
import { turns } from '#hub/api/turns.ts'

const inTurn = turns({ atATime: 1 })

/**
 * One thread answers all, and accepts a single connection in each round of its work. So a request waits until it is its
 * caller's turn, and behind one that took long until others could get in line.
 */
export const turnOf = (address: string, account?: string): Promise<void> =>
  inTurn(
    address,
    async () => {
      const start = performance.now()
      await setImmediate()
      for (let rounds = Math.min(20, (performance.now() - start) / 2); rounds >= 1; rounds--) await setImmediate()
    },
    account,
  )

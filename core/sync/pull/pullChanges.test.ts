import { expect, onTestFinished, test, vi } from 'vitest'
import { pullChanges } from './pullChanges.ts'

test('a pull that takes minutes is no sign of a wrong clock', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1e12 })
  onTestFinished(() => void vi.useRealTimers())
  let last = 0
  const ask = async () => {
    vi.setSystemTime(Date.now() + 120_000)
    const docs = Array.from({ length: 300 }, () => ({ id: `p${++last}`, rev: last, data: {} }))
    return { ok: true, changed: true, rev: last, time: Date.now(), cols: { md_log: { docs, last, more: last < 600 } } }
  }
  const differences = new Set<number>()
  const db = {
    pullCursors: async () => ({ rev: 0, cursors: { md_log: 0 }, now: Date.now(), isNew: false }),
    applyPulled: async (_user: string, _col: string, _docs: unknown, _last: number, { time = 0 }) =>
      void differences.add(time - Date.now()),
    showPulled: async () => undefined,
    endPull: async () => undefined,
  }
  await pullChanges(db as never, ask as never, 'ali', { lacksRecords: false } as never, () => undefined)
  expect([...differences]).toEqual([0])
})

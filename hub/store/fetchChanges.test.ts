import { expect, test } from 'vitest'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { type Cursors, revCursor, type SyncWrite } from '#core/sync/protocol.ts'
import { type ApiCall, fetchChanges, type ServerState } from '#core/sync/pull/fetchChanges.ts'
import { pullJson, syncJson } from './changesJson.ts'
import { commit } from './commit.ts'
import { HubStore } from './HubStore.ts'

/** A server at which somebody sells all the time, so that every request finds more than the one before. */
function busyServer(lacksSync: boolean) {
  const store = new HubStore(':memory:', { forwards: false })
  let bills = 0
  const sell = (count: number) => {
    const writes = Array.from({ length: count }, (): SyncWrite[] => {
      const id = `b${++bills}`
      return [
        { col: 'sales', id, set: {} },
        { col: 'sale_items', id: `${id}-1`, set: { saleUid: id } },
        { col: 'sale_items', id: `${id}-2`, set: { saleUid: id } },
      ]
    }).flat()
    commit(store, writes)
  }
  for (let i = 0; i < 8; i++) sell(300)
  let open = 15
  const call: ApiCall = async (action, { query, body }) => {
    if (action === 'sync' && lacksSync) throw new ApiError(404, 'unknown_action', '')
    const { rev, cursors, limit } = (body ?? {}) as { rev: number; cursors: Cursors; limit: number }
    const answer = action === 'sync' ? syncJson(store, rev, cursors, limit) : pullJson(store, query?.col, query?.since)
    if (open-- > 0) sell(1)
    return JSON.parse(answer)
  }
  return { store, call, billCount: () => bills }
}

test.each([false, true])('the lines of a bill never come before the bill (old server: %s)', async (lacksSync) => {
  const { store, call, billCount } = busyServer(lacksSync)
  const from = { rev: 0, cursors: {} as Cursors }
  const serverState: ServerState = {}
  const bills = new Set<string>()
  let lines = 0
  // A reader that is interrupted after every third page and goes on from its cursors.
  for (let run = 0; run < 20; run++) {
    let pages = 0
    for await (const { col, docs, last } of fetchChanges(call, from, serverState, run)) {
      if (col === revCursor) from.rev = last
      else from.cursors[col] = last
      for (const { id, data } of docs) {
        if (col === 'sales') bills.add(id)
        else expect(bills.has(String(data.saleUid))).toBe(true)
        if (col === 'sale_items') lines++
      }
      if (++pages === 3) break
    }
  }
  expect([bills.size, lines]).toEqual([billCount(), 2 * billCount()])
  if (!lacksSync) expect(from.rev).toBe(store.rev)
})

import { expect, test } from 'vitest'
import type { ChangePage } from './fetchChanges.ts'
import { joinLargePages, slicesOf } from './pullSlices.ts'

/** Keys fall while revisions rise, and repeat after 2,500. */
const page = (after: number, count: number): ChangePage => ({
  col: 'offers',
  last: after + count,
  docs: Array.from({ length: count }, (_, at) => ({
    id: String(9_999 - ((after + at) % 2_500)),
    rev: after + at + 1,
    data: {},
  })),
})

test('a large pull that breaks off keeps what came, and the cursor never passes a document that is not stored', async () => {
  async function* pages() {
    yield* [page(0, 250), page(250, 2_000), page(2_250, 2_000)]
    throw new Error('The line is gone.')
  }
  const stored = new Set<number>()
  const newest = new Map<string, number>()
  const cursors: number[] = []
  const pull = async () => {
    for await (const joined of joinLargePages(pages())) {
      for (const { docs, cursor } of slicesOf(joined)) {
        for (const { id, rev } of docs) {
          expect(rev).toBeGreaterThan(newest.get(id) ?? 0)
          newest.set(id, rev)
          stored.add(rev)
        }
        expect([...stored].filter((rev) => rev <= cursor)).toHaveLength(cursor)
        if (cursor > 0) cursors.push(cursor)
      }
    }
  }
  await expect(pull()).rejects.toThrow('The line is gone.')
  expect(cursors).toEqual([200, 250, 4_250])
})

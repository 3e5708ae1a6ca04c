import { expect, test } from 'vitest'
import type { Change } from '../../database/Tx.ts'
import { RecordList } from './RecordList.ts'

interface Line {
  id: number
  bill: number
}

const lines = Array.from({ length: 50_000 }, (_, at): Line => ({ id: at + 1, bill: at >> 1 }))
const change = (key: number, row?: Line) => ({ table: 'lines', key, row }) as unknown as Change

test('groups that are prepared in the background miss no change and stop nobody', async () => {
  const list = new RecordList<Line>()
  const idsOf = (bill: number) => list.view.where('bill', bill).map((line) => line.id)
  list.load([...lines])
  const ready = list.prepare('bill')
  list.apply([change(1), change(2, { id: 2, bill: 7 }), change(50_001, { id: 50_001, bill: 24_999 })])
  await ready
  expect([idsOf(0), idsOf(7), idsOf(24_999)]).toEqual([[], [2, 15, 16], [49_999, 50_000, 50_001]])

  const again = new RecordList<Line>()
  again.load([...lines])
  const late = again.prepare('bill')
  expect(again.view.where('bill', 7)).toHaveLength(2)
  again.apply([change(15)])
  again.load(lines.slice(0, 15))
  await late
  expect(again.view.where('bill', 7)).toEqual([lines[14]])
})

test('a group that a screen has stays as it was; the next one asked for is new and in order', () => {
  const list = new RecordList<Line>()
  list.load(lines.slice(0, 6))
  const seen = list.view.where('bill', 1)
  list.apply([change(3, { id: 3, bill: 2 }), change(9, { id: 9, bill: 1 }), change(7, { id: 7, bill: 1 })])
  expect(seen).toEqual([lines[2], lines[3]])
  expect(list.view.where('bill', 1).map(({ id }) => id)).toEqual([4, 7, 9])
  expect(list.view.where('bill', 2).map(({ id }) => id)).toEqual([3, 5, 6])
})

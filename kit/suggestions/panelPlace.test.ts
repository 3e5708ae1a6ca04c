/*
 * Checks panelPlace with plain boxes in px, with the field at 480, 160 in all but the last test,
 * going from a free spot down to hanging over other fields.
 */
import { expect, test } from 'vitest'
import { panelPlace } from './panelPlace.ts'

const box = (left: number, top: number, width = 400, height = 40) => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
})
const phone = { width: 390, height: 844 }
const screen = { width: 1366, height: 768 }
const stacked = [100, 160, 220, 280, 340, 400, 460, 520, 580, 640].map((top) => box(480, top))

test.each([
  ['nothing under it', screen, [], { left: 480, top: 204 }],
  ['a form of many fields', screen, stacked, { left: 896, top: 160 }],
  ['one button under it, and fields beside it', screen, [box(480, 220), box(900, 160), box(60, 160)], { top: 268 }],
  ['many fields around it, on a phone', phone, [100, 220, 280, 340, 400].map((top) => box(0, top)), { bottom: 688 }],
  ['a short gap under it, on a phone', phone, [box(0, 100), box(0, 320)], { top: 204, maxHeight: 108 }],
])('a field with %s has its list where it covers no other, if there is such a place', (_, window, fields, place) => {
  // The stacked column contains the field itself, which would block spots as if it were a
  // neighbour.
  const others = fields.filter(({ left, top }) => left !== 480 || top !== 160)
  expect(panelPlace(box(480, 160), window, others)).toMatchObject(place)
})

test('in a full form the list hangs over the fields above, but not over the way back', () => {
  const others = [box(480, 0), box(480, 110), box(480, 210), ...[70, 900].map((left) => box(left, 160))]
  // Both gaps are 10, too small for a list; above the field 160 - 50 leaves 110, and 12 less gives
  // 98.
  const place = panelPlace(box(480, 160), { ...screen, height: 270 }, others, 260, 50)
  expect(place).toMatchObject({ bottom: 114, maxHeight: 98 })
})

test('over the fields that come next hangs only a list that is needed', () => {
  const others = [70, 220, 300, 380, 460, 540, 620].flatMap((top) => [20, 440, 860].map((left) => box(left, top)))
  const place = (needed: boolean) => panelPlace(box(20, 140, 820), screen, others, 700, 110, needed)
  // Only 30 px lie between the head at 110 and the field at 140, so nothing fits above.
  expect(place(false)).toBeUndefined()
  expect(place(true)).toMatchObject({ top: 184 })
})

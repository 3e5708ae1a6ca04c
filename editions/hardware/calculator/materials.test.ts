import { expect, test } from 'vitest'
import { readFields } from '#core/database/field.ts'
import type { StockItem } from '#editions/shopTemplate/items/item.ts'
import { hardware } from '../kind.ts'
import { matchNeedsToStock } from './matchNeedsToStock.ts'
import {
  brickResult,
  type CalcResult,
  paintResult,
  plasterResult,
  slabResult,
  steelResult,
  tilesResult,
} from './materials.ts'

const room = {
  length: 12,
  width: 10,
  height: 10,
  rooms: 0,
  doors: 1,
  windows: 2,
  coats: 2,
  withCeiling: false,
  withPutty: true,
}
const paint = (changed: Partial<typeof room>, coverage = 180) =>
  paintResult({ ...room, ...changed }, { coverage, puttyCov: 300 })
const slab = { length: 20, width: 20 }

test.each<[string, CalcResult, string, string, number[]]>([
  ['a room', paint({}), '389 sq ft', '2.2 gallon', [0, 3, 2]],
  ['exactly one drum', paint({}, 97.25), '389 sq ft', '4.0 gallon', [1, 0, 2]],
  [
    'five coats at most',
    paint({ coats: 7, withCeiling: true, withPutty: false }),
    '509 sq ft',
    '7.1 gallon',
    [1, 4, 0],
  ],
  ['more doors than wall', paint({ doors: 30 }), '0 sq ft', '0.0 gallon', [0, 0, 0]],
  ['a slab', slabResult(slab, 5), '400 sq ft', '30 bori', [30, 74, 147]],
  ['a 9 inch wall', brickResult(100, true), '100 sq ft', '1,418 eent', [1418, 8]],
  ['a 4.5 inch wall', brickResult(100, false), '100 sq ft', '709 eent', [709, 4]],
  ['plaster', plasterResult(250, 100), '250 sq ft', '3 bori', [3, 15]],
  ['bars by their length', steelResult(slab, 12, 0, 400), '400 ft', '108 kg', [109]],
  ['a mesh of 41 bars each way', steelResult(slab, 12, 0, 0), '1,640 ft', '443 kg', [444]],
  ['110 tiles, not 111', tilesResult({ length: 10, width: 10 }, '12x12', 10, 10), '100 sq ft', '11 dabbay', [11]],
  ['tiles without a box', tilesResult(slab, '12x24', 0, 0), '400 sq ft', '0 dabbay', [0]],
])('%s', (_, { headline, result, needs }, ...expected) => {
  expect([headline, result, needs.map(({ qty }) => qty)]).toEqual(expected)
})

test('needs find their items and are counted in the units that these have', () => {
  const item = (name: string, cat: string, values: Partial<StockItem>) =>
    ({ ...readFields(hardware.families.items.fields, { name, cat, ...values }), uid: name }) as StockItem
  const items = [
    item('Paint Putty', 'paint', { base: 'bag' }),
    item('Emulsion', 'paint', { base: 'litre', units: [{ n: 'Gallon', f: 4, r: 2_900 }] }),
    item('Cement', 'cement', { base: 'kg' }),
    item('Eent awwal', 'cement', { base: 'piece', units: [{ n: 'hazaar', f: 1000, r: 17_500 }] }),
    ...['Tile 12" x 12"', 'Tile 12" x 24"'].map((name) => item(name, 'tiles', { base: 'box' })),
  ]
  const lines = (result: CalcResult) =>
    matchNeedsToStock(items, result.needs).lines.map(({ item, qty, unit }) => `${qty} ${unit} ${item}`)
  expect(lines(paint({}, 90))).toEqual(['4 Gallon Emulsion', '1 Gallon Emulsion', '2 bag Paint Putty'])
  expect(lines(slabResult(slab, 5))).toEqual(['1500 kg Cement'])
  expect(lines(brickResult(100, true))).toEqual(['1418 piece Eent awwal', '400 kg Cement'])
  expect(lines(tilesResult(slab, '12x24', 8, 0))).toEqual(['25 box Tile 12" x 24"'])
})

test('a need without a match is left out and named, rather than billed as something else', () => {
  const item = (name: string, cat: string) =>
    ({
      ...readFields(hardware.families.items.fields, {
        name,
        cat,
        base: cat === 'sariya' ? 'kg' : name.includes('Cement') ? 'bori' : 'cft',
      }),
      uid: name,
    }) as StockItem
  const items = [
    item('Sariya 10mm', 'sariya'),
    item('Sariya 12 mm', 'sariya'),
    item('Binding wire 16 gauge', 'sariya'),
    item('Concrete Bajri', 'cement'),
    item('Shaheen Cement', 'cement'),
  ]
  const found = ({ needs }: CalcResult) => {
    const { lines, missing } = matchNeedsToStock(items, needs)
    return [lines.map((line) => line.item), missing]
  }
  expect(found(steelResult(slab, 8, 0, 400))).toEqual([[], ['Sariya 8mm']])
  expect(found(steelResult(slab, 16, 0, 400))).toEqual([[], ['Sariya 16mm']])
  expect(found(steelResult(slab, 12, 0, 400))).toEqual([['Sariya 12 mm'], []])
  expect(found(slabResult(slab, 5))).toEqual([['Shaheen Cement', 'Concrete Bajri'], ['Ret']])
})

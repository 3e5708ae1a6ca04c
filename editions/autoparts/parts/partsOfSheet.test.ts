import { expect, test } from 'vitest'
import { parseCsvRows } from '#documents/import/parseCsvRows.ts'
import { sheetRows } from '#documents/import/sheetRows.ts'
import type { Part } from './part.ts'
import { guessPartCategory, partsOfSheet, partsSheet } from './partsOfSheet.ts'

test.each([
  ['Oil Filter Corolla', 'filter'],
  ['Brake Oil', 'oil'],
  ['Ignition Coil', 'electrical'],
  ['Tie Rod End', 'suspension'],
  ['Spark Plug', 'engine'],
  ['Seat cover', 'other'],
])('%s is in the category %s', (name, category) => {
  expect(guessPartCategory(name)).toBe(category)
})

test('each column serves one field, and known parts and nameless rows are left out', () => {
  const file = [
    'Barcode,Part Name,Part No,Profit,Purchase Price,Wholesale,Sale Price,Qty,Vehicle',
    '896400,Oil Filter,F-1,20,400,500,"1,250",12,Corolla 2016',
    ',BRAKE PAD,p-7,,,,,,',
    '000000896400,Brake Pad,P-8,,,,poochein,,',
    '896401,,X,,,,,,',
    '8.96E+12,Horn,H-1,,300,,500,,',
  ]
  const rows = sheetRows(parseCsvRows(file.join('\n')), partsSheet) ?? []
  const [filter, known, other, nameless, cut] = partsOfSheet(rows, [
    { name: 'Brake Pad', partNo: 'P-7', fits: [] } as unknown as Part,
  ])
  expect(filter.part).toMatchObject({
    barcode: '896400',
    partNo: 'F-1',
    cost: 400,
    retail: 1250,
    openD: 12,
    cat: 'filter',
    units: [{ n: 'dzn', f: 12 }],
    fits: [{ mk: 'Toyota', md: 'Corolla', f: 2016 }],
  })
  expect([filter, known, other, nameless].map(({ problem }) => !!problem)).toEqual([false, true, false, true])
  const warning = 'Sale Price "poochein" number nahi, 0 lage ga, barcode pehle se "Oil Filter" par hai, khaali rahe ga'
  expect(cut).toMatchObject({ warning: 'Barcode "8.96E+12" adhoora hai, khaali rahe ga', part: { barcode: '' } })
  expect(other).toMatchObject({ warning, part: { retail: 0, base: 'set', barcode: '' } })
})

test("the program's own list comes back with both its stocks and all its rates", () => {
  const file =
    'Part,Part no.,OEM,Category,Brand,Origin,Gariyan,Unit,Laagat,Retail,Mechanic,Wholesale,Dealer,Godam,Dukaan,Kam se kam,Rack\nOil Filter,F-1,,Filter,,,,pc,400,500,480,470,450,12 pc,3 pc,2 pc,A1'
  const [{ part, warning }] = partsOfSheet(sheetRows(parseCsvRows(file), partsSheet) ?? [], [])
  const rates = { cost: 400, retail: 500, mechanic: 480, wholesale: 470, dealer: 450 }
  expect(part).toMatchObject({ name: 'Oil Filter', partNo: 'F-1', rack: 'A1', ...rates, openG: 12, openD: 3 })
  expect(warning).toBeUndefined()
})

test.each(['Min Stock', 'Reorder Qty', 'Stock Value'])('a column "%s" alone tells no stock', (header) => {
  const rows = sheetRows(parseCsvRows(`Name,Cost,${header}\nOil Filter,400,12`), partsSheet) ?? []
  expect(partsOfSheet(rows, [])).toMatchObject([{ part: { name: 'Oil Filter', cost: 400, openD: 0 } }])
})

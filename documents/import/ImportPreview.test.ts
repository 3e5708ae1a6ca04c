import { expect, test } from 'vitest'
import { flaggedRows, type ImportedRow, readRows, withToggled } from './ImportPreview.tsx'
import { parseCsvRows } from './parseCsvRows.ts'
import type { PickedSheet } from './pickSheet.ts'
import { type SheetRow, sheetRows } from './sheetRows.ts'

const columns = { words: { name: ['name'], rate: ['rate'] }, required: ['name'] } as const
type Field = keyof (typeof columns)['words']
const read = (rows: SheetRow<Field>[]): ImportedRow[] => rows.map(({ line }) => ({ line }))
const sheetOf = (text: string) => ({ rows: sheetRows<Field>(parseCsvRows(text), columns)! }) as PickedSheet<Field>
const leftOut = (rows: ImportedRow[]) => rows.filter((row) => row.isLeftOut).map(({ line }) => line)

test('a heading within a list is left out until the user wants it', () => {
  const sheet = sheetOf('Name,Rate\nNOOR PHARMA,\nTea,5\nSalt,6\nCarried Forward,11\nALI & CO,\nRice,7')
  const rows = readRows(sheet, read)
  expect(rows.map(({ line }) => line)).toEqual([2, 3, 4, 6, 7])
  expect(leftOut(rows)).toEqual([2, 6])
  const toggled = withToggled(rows, rows[0], sheet, read)
  expect(leftOut(toggled)).toEqual([6])
  // it may be goods without a rate
  expect(flaggedRows(sheet, toggled).map(({ line }) => line)).toEqual([2, 6])
  expect(leftOut(readRows(sheetOf('Name,Rate\nTea,\nSalt,\nRice,7'), read))).toEqual([])
})

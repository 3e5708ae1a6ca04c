/*
 * Writes a workbook and reads it back, to show that the writer and the reader agree on every text.
 */
import { expect, test } from 'vitest'
import { readXlsxRows } from '../import/readXlsxRows.ts'
import { buildWorkbook } from './buildWorkbook.ts'

test('a written workbook is read back with the same values', () => {
  const header = ['Name', 'Phone', 'Barcode', 'Rate', 'Stock']
  const rows = [
    ['آٹا "چکی" <10 kg> & more', '03001234567', '0012', '1250.5', '-3'],
    ['_x0041_ stays', '', '8961234567890', '1,200', '0'],
    ['two\nlines\tand a tab', '', '', '', '12345678901'],
  ]
  const file = buildWorkbook([{ name: 'Products', header, rows, titleLines: [['Rehmat & Sons'], ['3 items']] }], 'R')
  // Empty cells are not written, so those at the end of a row cannot come back; the ones between
  // texts must.
  const width = (row: string[]) => row.slice(0, row.findLastIndex((text) => text !== '') + 1)
  expect(readXlsxRows(file).map(({ cells }) => cells)).toEqual(
    [['Rehmat & Sons'], ['3 items'], header, ...rows].map(width),
  )
})

/*
 * Builds small workbooks in memory from handwritten XML and checks what the reader makes of them.
 * A table covers the forms a cell can take; the tests after it cover the choice of sheet, the
 * refusal of damaged files and the limit on cells.
 */
import { strToU8, zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { readFileRows } from './readFileRows.ts'
import { readXlsxRows, TooManyCells } from './readXlsxRows.ts'

/**
 * Writes no list of sheets, so the reader falls back on the worksheet files it finds in the
 * archive. That is why a lone `sheet3` is read too.
 */
function workbook(rows: string, strings = '', sheet = 'sheet1'): Uint8Array {
  // Without `strings` the shared texts are left out altogether, as the reader must cope with a
  // workbook that has none.
  return zipSync({
    [`xl/worksheets/${sheet}.xml`]: strToU8(`<worksheet><sheetData>${rows}</sheetData></worksheet>`),
    ...(strings && { 'xl/sharedStrings.xml': strToU8(`<sst>${strings}</sst>`) }),
  })
}

/**
 * An empty cell before a filled one gives '', while empty cells at the end are dropped: A1 and D1
 * make four cells, but a last cell that points to missing text 7 adds none.
 */
const cases: [what: string, file: Uint8Array, rows: string[][]][] = [
  [
    'cells left out between others',
    workbook('<row><c r="A1"><v>12.5</v></c><c r="D1" t="inlineStr"><is><t>Surf &amp; Co</t></is></c></row>'),
    [['12.5', '', '', 'Surf & Co']],
  ],
  [
    'shared texts in several runs, an empty one, and one that is not there',
    workbook(
      '<row><c r="A1" t="s"><v>0</v></c><c r="B1" t="s"><v>1</v></c><c r="C1" t="s"><v>2</v></c><c t="s"><v>7</v></c></row>',
      '<si><r><t>Chai </t></r><r><t xml:space="preserve">Patti</t></r></si><si/><si><t>a_x000A_b</t></si>',
    ),
    [['Chai Patti', '', 'a\nb']],
  ],
  [
    'cells without names, and a row without texts',
    workbook('<row><c/><c><v>2</v></c></row><row><c/></row>'),
    [['', '2']],
  ],
  ['a sheet of another name', workbook('<row><c><v>1</v></c></row>', '', 'sheet3'), [['1']]],
  [
    'a damaged cell name far outside',
    workbook('<row><c r="ZZZZZZ1"><v>1</v></c><c r="A1"><v>2</v></c></row>'),
    [['2']],
  ],
  [
    'names with a prefix, a formula, and a barcode with an exponent',
    workbook(
      '<x:row><x:c t="str"><x:f>A1</x:f><x:v>&#1575;&lt;</x:v></x:c><x:c><x:v>8.964000123456E12</x:v></x:c></x:row>',
    ),
    [['ا<', '8964000123456']],
  ],
]

test.each(cases)('%s', (_, file, rows) => expect(readXlsxRows(file).map(({ cells }) => cells)).toEqual(rows))

test('of several sheets the first that the user sees is read', () => {
  const sheet = (text: string) =>
    strToU8(`<worksheet><sheetData><row><c t="str"><v>${text}</v></c></row></sheetData></worksheet>`)
  // File order would give "Khata" and the listed order without regard to `state` would give
  // "Hidden". The first visible entry is r3, hence "Tea".
  const workbook = zipSync({
    'xl/worksheets/sheet1.xml': sheet('Khata'),
    'xl/worksheets/sheet2.xml': sheet('Hidden'),
    'xl/worksheets/sheet3.xml': sheet('Tea'),
    'xl/workbook.xml': strToU8(
      '<workbook><sheets><sheet state="hidden" r:id="r2"/><sheet r:id="r3"/><sheet r:id="r1"/></sheets></workbook>',
    ),
    'xl/_rels/workbook.xml.rels': strToU8(
      [1, 2, 3].map((at) => `<Relationship Id="r${at}" Target="worksheets/sheet${at}.xml"/>`).join(''),
    ),
  })
  expect(readFileRows('list.xlsx', workbook)).toEqual([{ line: 1, cells: ['Tea'] }])
})

test('a file that is no workbook is refused', () => {
  // Here the unzipping itself fails, so no message of the reader is expected. The next two are
  // valid archives that fail later: one has no worksheet, the other a row that is never closed.
  expect(() => readXlsxRows(strToU8('name,price'))).toThrow()
  expect(() => readXlsxRows(zipSync({ 'readme.txt': strToU8('x') }))).toThrow('no sheet')
  expect(() => readXlsxRows(workbook('<row>'))).toThrow('damaged')
})

test('a small file that claims more cells than fit into memory is refused, and coloured empty ones cost nothing', () => {
  // XFD is the last column allowed, index 16,383. A filled cell there counts as 16,384 with the
  // empty ones before it, so the limit of 5,000,000 is passed in row 306 of 2,000. An empty cell
  // there counts as one and is skipped before any filling up.
  const wide = (cell: string) => workbook(`<row>${cell}</row>`.repeat(2000))
  expect(() => readXlsxRows(wide('<c r="XFD1"><v>1</v></c>'))).toThrow(TooManyCells)
  expect(readXlsxRows(wide('<c r="A1"><v>1</v></c><c r="XFD1" s="3"/>')).at(-1)).toEqual({
    line: 2000,
    cells: ['1'],
  })
})

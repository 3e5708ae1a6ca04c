/*
 * Feeds one report through every format and compares the results. Spreadsheets need plain numbers,
 * while PDF, chat and slip show grouped ones, and CSV cells must not run as formulas.
 */
import { expect, test } from 'vitest'
import type { Report } from '#kit/data/report.ts'
import { csvCell, pdfTable, reportSheets, reportSlip, reportText } from './reportFormats.ts'

/**
 * Chosen for its edge cases: a name that looks like a number, a total row one cell shorter than
 * the headings, and a second table without rows.
 */
const report: Report = {
  title: 'Udhaar',
  subtitle: 'March',
  summary: [['Kul baqi', 'Rs. 13,650']],
  sections: [
    {
      headers: ['Naam', 'Phone', 'Qty', 'Baqi', 'Limit'],
      rows: [
        ['Ali "Bhai"', '0300', 1.25, 12_500.456, 'Rs. 20,000'],
        ['1,000', '0301', 1000, 1150, '-'],
      ],
      amounts: [3],
      right: [1, 4],
      total: ['Kul', '', 1001.25, 13_650.456],
    },
    { title: 'Advance', headers: ['Naam'], rows: [] },
  ],
}

test('a spreadsheet gets numbers that it can add up, and names and phone numbers as they are', () => {
  expect(reportSheets(report, 'Rehmat')).toEqual([
    {
      name: 'Udhaar',
      titleLines: [['Rehmat - Udhaar'], ['March'], ['Kul baqi', '13,650']],
      header: report.sections[0].headers,
      rows: [
        ['Ali "Bhai"', '0300', '1.25', '12500.46', '20000'],
        ['1,000', '0301', '1000', '1150', '-'],
        ['Kul', '', '1001.25', '13650.46', ''],
      ],
    },
    { name: 'Advance', titleLines: [['Advance']], header: ['Naam'], rows: [] },
  ])
  // Without any section there is still one empty sheet, named after the report.
  expect(reportSheets({ ...report, sections: [] }, 'Rehmat')).toMatchObject([{ name: 'Udhaar', rows: [] }])
})

test('paper and chat get the numbers as people read them', () => {
  const { columns, rows } = pdfTable(report.sections[0])
  expect(columns.map(({ align }) => align)).toEqual(['left', 'right', 'right', 'right', 'right'])
  expect(rows.map((row) => row.slice(2, 4))).toEqual([
    ['1.25', '12,500'],
    ['1,000', '1,150'],
  ])
  // With a limit of one row the second is only counted, as "… aur 1", but the total still covers
  // both. Its empty phone cell is left out.
  expect(reportText(report, 'Rehmat', 1)).toContain(
    '12,500 • Rs. 20,000\n… aur 1\n*Kul • 1,001.25 • 13,650*\n\n*Advance*\nKuch nahi',
  )
})

test('a slip printer gets every number of a table beside its heading, or its name where there is only one', () => {
  // The "#" column does not count as a number, which leaves one number per row, so each row fits
  // beside its name.
  const cash = { title: 'Cash', headers: ['#', 'Din', 'Raqam'], rows: [[1, 'Pir', 1150] as const] }
  // Having no title, this table is headed by its first column's label, Kharcha.
  const spent = { headers: ['Kharcha', 'Raqam'], rows: [['Chai', 50] as const] }
  // Spaces count in this text, as every line is laid out for 24 characters. The total has no Phone
  // or Limit line because those cells are empty.
  expect(reportSlip({ ...report, sections: [...report.sections, cash, spent] }, 'Rehmat', 24)).toBe(
    `         Rehmat
         Udhaar
         March
------------------------
Kul baqi      Rs. 13,650
------------------------
Ali "Bhai"
  Phone             0300
  Qty               1.25
  Baqi            12,500
  Limit       Rs. 20,000

1,000
  Phone             0301
  Qty              1,000
  Baqi             1,150
  Limit                -
------------------------
Kul
  Qty           1,001.25
  Baqi            13,650
------------------------
        Advance
Kuch nahi
------------------------
          Cash
1 - Pir            1,150
------------------------
        Kharcha
Chai                  50
------------------------
`,
  )
})

// A leading minus alone is harmless, so -250 stays; followed later by a bracket, bar or
// exclamation mark it gets the apostrophe.
test.each([
  ['=1+1', `"'=1+1"`],
  ["-2+cmd|'x'!A0", `"'-2+cmd|'x'!A0"`],
  ['-250', '"-250"'],
  ['+92 300 1234567', '"+92 300 1234567"'],
])('a name in a CSV file is never a formula: %s', (text, cell) => expect(csvCell(text)).toBe(cell))

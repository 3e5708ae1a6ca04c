/*
 * Checks the sheet XML piece by piece: which texts become numbers or dates, what is escaped, and
 * where the header stands.
 */
import { expect, test } from 'vitest'
import { writeWorksheetXml } from './writeWorksheetXml.ts'

/**
 * The empty first cell is not written, yet the text still lands in B1.
 */
const cellOf = (text: string) =>
  writeWorksheetXml({ name: '', header: [], rows: [['', text]] }).match(/<row r="1">(.*)<\/row>/)?.[1]

test.each(['12', '0.5', '-3.25', '0', '12345678901'])('%s is a number', (text) => {
  expect(cellOf(text)).toBe(`<c r="B1" s="3"><v>${text}</v></c>`)
})

test.each(['03001234567', '0012', '8961234567890', '1,200', '1e5', '.5', '12 kg', '+92', '-', '1.'])(
  '%s stays a text',
  (text) => expect(cellOf(text)).toBe(`<c r="B1" t="inlineStr"><is><t xml:space="preserve">${text}</t></is></c>`),
)

test('a column of dates has date cells, which sort; a date among notes stays a text', () => {
  // The last column has one date among three texts, not more than half, so it stays text. 31
  // February does not exist and stays text too.
  const rows = [
    ['01/12/2026', '05-06-2026', '5 Jun 2026, 03:15 PM', '05/06/2026'],
    ['30/11/2026', '—', '', 'Ali'],
    ['31/02/2026', '', '', 'jald'],
    ['Total', '', '', ''],
  ]
  const xml = writeWorksheetXml({ name: '', header: [], rows })
  // Style 9 is the third day format with a time: 4 + 2 + 3. 03:15 PM is 915 of 1,440 minutes, the
  // fraction .6354.
  expect([...xml.matchAll(/<c r="(\w+)" s="(\d)"><v>([\d.]+)/g)].map(([, ...cell]) => cell)).toEqual([
    ['A1', '4', '46357'],
    ['B1', '5', '46178'],
    ['C1', '9', '46178.635416666664'],
    ['A2', '4', '46356'],
  ])
})

test('characters that break a file are written safely or left out', () => {
  expect(cellOf('A & "B" <c>\u0000\u000b\ud83d')).toContain('>A &amp; &quot;B&quot; &lt;c&gt;\ufffd<')
})

test('the header stays in view under the title lines, with one row left free', () => {
  // Titles take rows 1 and 2, row 3 stays free, and the header is row 4.
  const xml = writeWorksheetXml({ name: '', header: ['12'], rows: [['1']], titleLines: [['Shop'], ['May']] })
  expect(xml).toContain('<pane ySplit="4" topLeftCell="A5" activePane="bottomLeft" state="frozen"/>')
  expect([...xml.matchAll(/<row r="(\d+)">/g)].map(([, row]) => row)).toEqual(['1', '2', '4', '5'])
  expect(xml).toContain('<c r="A4" t="inlineStr" s="1">')
})

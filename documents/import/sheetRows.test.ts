import { strToU8 } from 'fflate'
import { expect, test } from 'vitest'
import { parseCsvRows } from './parseCsvRows.ts'
import { costWords, notRates, saleWords } from './priceWords.ts'
import { readFileRows } from './readFileRows.ts'
import { type SheetColumns, sheetRows, shownColumns, unreadParts } from './sheetRows.ts'

test.each([
  ['a;b,c;d', ['a|b,c|d']],
  ['a;b,c', ['a;b|c']],
  ['a,b\tc;d', ['a,b|c;d']],
  ['\uFEFFa,"b ""x"",\nc"\r\n,,\r\n d ,e"f,g"h\n', ['a|b "x",\nc', ' d |ef,gh']],
  ['', []],
])('separated text %j', (text, rows) => expect(parseCsvRows(text).map(({ cells }) => cells.join('|'))).toEqual(rows))

const words = { name: ['name', 'item'], trade: ['trade', 'rate'], retail: ['retail'] }
const read = (text: string, match: SheetColumns<string>['match'] = 'best') =>
  sheetRows(parseCsvRows(text), { words, required: ['name'], match })

test.each([
  ['best', 'Item Code,Retail Rate,Trade Rate,Item Name', 'd c b'],
  ['begins', 'Old Name,NAME (new),Retail Rate,Rate', 'b d c'],
  ['equals', 'Item Code, Item ,Retail Rate,Retail', 'b  d'],
] as const)('columns by %s', (match, header, cells) => {
  const [row] = read(`${header}\na,b,c,d`, match)!
  expect([row.text('name'), row.text('trade'), row.text('retail')].join(' ')).toBe(cells)
})

test('title lines are passed over, and rows keep their number in the file', () => {
  const rows = read('My shop,\nItem list\n\nName,Rate\nTea,"1,250.5"\n , \nSalt,Rs five')!
  expect(rows.map((row) => [row.line, row.text('name'), row.number('trade')])).toEqual([
    [5, 'Tea', 1250.5],
    [7, 'Salt', undefined],
  ])
  expect(read('Code,Rate\n1,2')).toBeUndefined()
})

test.each([
  ['270 Rs', 270],
  ['Rs. 1,050/-', 1050],
  ['₨ 99.50 only', 99.5],
  ['12 pcs.', 12],
  ['50 kg', undefined],
  ['2 dozen', undefined],
  ['250-270', undefined],
  ['-5', undefined],
])('the amount %s of pieces', (cell, amount) => {
  const [row] = read(`Name,Rate\nTea,"${cell}"`)!
  expect(row.amount('trade')).toBe(amount)
  expect(row.quoteUnread(['trade'])).toBe(amount === undefined ? `Rate "${cell}"` : '')
})

test('an amount of the unit that is asked for', () => {
  const [row] = read('Name,Rate,Retail\nTea,150/- per KG,5 kilo')!
  expect([row.unitIn('trade'), row.amount('trade', 'Kg'), row.amount('retail', 'kg')]).toEqual(['kg', 150, 5])
})

test('a total is no product, and what is not read is named', () => {
  const file = parseCsvRows(
    'Sr,Name,Rate,Brand,\n1,Total 20W50,5,,x\n2,Kul Chana,5,,\n,Grand Total:,10,,\nTOTAL QTY = 2,,,,',
  )
  const columns = { words, required: ['name'], match: 'best' } as const
  expect(sheetRows(file, columns)!.map((row) => row.text('name'))).toEqual(['Total 20W50', 'Kul Chana'])
  expect(unreadParts(file, columns)).toEqual(['Sr', 'column E', 'row 4 (total)', 'row 5 (total)'])
})

test.each([
  ['45000', '2023-03-15'],
  ['2026-06-30', '2026-06-30'],
  ['5/3/2027', '2027-03-05'],
  ['31/02/2027', undefined],
  ['123', undefined],
])('the date cell %s', (cell, day) => expect(read(`Name,Rate\nTea,${cell}`)![0].day('trade')).toBe(day))

test.each([
  ['list.xlsx', strToU8('name,rate'), 'kharab'],
  ['list.xlsx', Uint8Array.of(0xd0, 0xcf, 0x11, 0xe0), 'purani'],
  ['photo.csv', Uint8Array.of(0x89, 0x50, 0, 0), 'file nahi'],
])('%s that is something else is refused in words', (name, bytes, reason) => {
  expect(() => readFileRows(name, bytes)).toThrow(reason)
})

const prices = {
  words: { cost: costWords, sale: saleWords, stock: ['closing', 'stock', 'qty'], name: ['name', 'item'] },
  required: ['name'],
  match: 'best',
  ignore: notRates,
  shown: { cost: 'Cost', sale: 'Sale', stock: 'Stock' },
} as const

/** The column of the cost, then that of the sale rate. "-": none, "?": the user is asked. */
test.each([
  ['P.Rate,S.Rate', 'bc'],
  ['Purchase,Sale', 'bc'],
  ['PurchasePrice,SalePrice', 'bc'],
  ['Pur. Rate,Rate', 'bc'],
  ['Cost,Price', 'bc'],
  ['Unit Cost,Unit Price', 'bc'],
  ['Buying Price,Selling Price', 'bc'],
  ['Khareed Rate,Farokht Rate', 'bc'],
  ['Kharid,Bech', 'bc'],
  ['TP,MRP', 'bc'],
  ['T.P.,R.P.', 'bc'],
  ['Trade Price,Retail Price', 'bc'],
  ['Retail Price,Trade Price', 'cb'],
  ['CP,SP', 'bc'],
  ['Old Rate,New Rate', '-c'],
  ['Rate,Amount', '-b'],
  ['Rate A,Rate B', '-?'],
  ['Sale Rate,Sale Rate', '-?'],
])('of the headings "%s" the rates are read from %s', (headings, read) => {
  const file = parseCsvRows(`Item Name,${headings}\nTea,400,470`)
  const { fields } = shownColumns(file, prices)
  const letter = (place?: number) => (place === undefined ? '-' : 'abc'[place])
  expect(
    fields
      .map(({ place, isOpen }) => (isOpen ? '?' : letter(place)))
      .slice(0, 2)
      .join(''),
  ).toBe(read)
})

test.each(['Item Discription', 'Household Item', 'Gold Item'])('"%s" is the heading of names', (heading) => {
  const [row] = sheetRows(parseCsvRows(`${heading},Rate,Disc\nTea,470,5`), prices)!
  expect([row.text('name'), row.number('sale')]).toEqual(['Tea', 470])
})

test('a stock report names pieces, not rates; and the user may say which column is meant', () => {
  const file = parseCsvRows('Item,Opening,Purchase,Sale,Closing,Rate 1,Rate 2\nTea,10,5,3,12,470,450')
  const [row] = sheetRows(file, prices)!
  expect([row.number('cost'), row.number('sale'), row.number('stock')]).toEqual([undefined, undefined, 12])
  const [chosen] = sheetRows(file, prices, { sale: 5, stock: -1 })!
  expect([chosen.number('sale'), chosen.number('stock')]).toEqual([470, undefined])
})

/*
 * Checks how the text or bytes of a price list become rows, and how the values of each field are
 * read from them. Text goes through `parseCsvRows` into cells, in which `sheetRows` finds the
 * header and returns readers for the rows below it; bytes go through `readFileRows`. The early
 * tests use `read` with a few header words, the later ones `prices` with the imported word lists,
 * where the choice between similar rate columns matters.
 */
import { strToU8 } from 'fflate'
import { expect, test } from 'vitest'
import { costWords, nameWords, notRates, saleWords } from './headingWords.ts'
import { parseCsvRows } from './parseCsvRows.ts'
import { readFileRows } from './readFileRows.ts'
import { sheetRows, shownColumns, unreadParts } from './sheetRows.ts'

// Two semicolons win over one comma, but at one each the comma splits. The quote in 1/2" stays as
// an inch mark and opens no quoted cell.
test.each([
  ['a;b,c;d', ['a|b,c|d']],
  ['a;b,c', ['a;b|c']],
  ['a,b\tc;d', ['a,b|c;d']],
  ['\uFEFFa,"b ""x"",\nc"\r\n,,\r\n d ,e"f,g"h\n', ['a|b "x",\nc', ' d |ef,gh']],
  ['Ali, Lahore\na;b;c', ['Ali, Lahore', 'a|b|c']],
  ['Pipe 1/2" PVC,1/2",5\nElbow 3/4",3/4",6', ['Pipe 1/2" PVC|1/2"|5', 'Elbow 3/4"|3/4"|6']],
  ['"Pipe 1/2" PVC","5"\n"Tap ½""",6\nLux "new,7\nTea,8', ['Pipe 1/2" PVC|5', 'Tap ½"|6', 'Lux "new|7', 'Tea|8']],
  ['"Tea 95" ,"320" ,5\n"Soap 7"  ', ['Tea 95 |320 |5', 'Soap 7  ']],
  ['', []],
])('separated text %j', (text, rows) => expect(parseCsvRows(text).map(({ cells }) => cells.join('|'))).toEqual(rows))

const words = { name: ['name', 'item'], trade: ['trade', 'rate'], retail: ['retail'] }
const read = (text: string) => sheetRows(parseCsvRows(text), { words, required: ['name'] })

// All three fields are found by their first words, before "item" or "rate" is tried. Were "rate"
// tried first, trade would take "Retail Rate", which stands further left.
test('a heading that is equal goes before one that contains a word', () => {
  const [row] = read('Item Code,Retail Rate,Trade Rate,Item Name\na,b,c,d')!
  expect([row.text('name'), row.text('trade'), row.text('retail')].join(' ')).toBe('d c b')
})

test('title lines are passed over, and rows keep their number in the file', () => {
  const rows = read('My shop,\nItem list\n\nName,Rate\nTea,"1,250.5"\n , \nSalt,Rs five')!
  expect(rows.map((row) => [row.line, row.text('name'), row.number('trade')])).toEqual([
    [5, 'Tea', 1250.5],
    [7, 'Salt', undefined],
  ])
  expect(read('Code,Rate\n1,2')).toBeUndefined()
})

// Three decimals stay, as in 41.667; more are rounded as money, so 144.7045 becomes 144.7. -5 is a
// number, but no amount. With no unit asked for, pieces are meant, so "12 pcs." counts and "50 kg"
// does not.
test.each([
  ['270 Rs', 270],
  ['Rs. 1,050/-', 1050],
  ['₨ 99.50 only', 99.5],
  ['12 pcs.', 12],
  ['144.7045', 144.7],
  ['99.99999999999999', 100],
  ['41.667', 41.667],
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
  // "KG", "Kg" and "kilo" count as one unit. Without the second argument both amounts would be
  // undefined, as pieces would be expected.
  const [row] = read('Name,Rate,Retail\nTea,150/- per KG,5 kilo')!
  expect([row.unitIn('trade'), row.amount('trade', 'Kg'), row.amount('retail', 'kg')]).toEqual(['kg', 150, 5])
})

test('a total is no product, and what is not read is named', () => {
  // Only the first filled cell of a row decides whether it is a total: "1" in row 2, but "Page
  // Total" in row 3, whose number is blank.
  const file = parseCsvRows(
    'Sr,Name,Rate,Brand,\n1,Total 20W50,5,,x\n,Page Total,5,,\n2,Kul Chana,5,,\nTOTAL QTY = 2,,,,',
  )
  const columns = { words, required: ['name'], match: 'best' } as const
  expect(sheetRows(file, columns)!.map((row) => row.text('name'))).toEqual(['Total 20W50', 'Kul Chana'])
  // Brand is filled in no row and so is not named. The last column has no header and goes by its
  // letter.
  expect(unreadParts(file, columns)).toEqual(['Sr', 'column E', 'total (row 3, 5)'])
})

// 45000 counts days from 30 December 1899. 062027 would fall in the same range, but its shape of
// month and year bars it, and without a separator it is no date either. "Feb 28" turns into /2/28,
// February 2028, whose last day is the 29th.
test.each([
  ['45000', '2023-03-15'],
  ['72410', '2098-03-31'],
  ['062027', undefined],
  ['2026-06-30', '2026-06-30'],
  ['5/3/2027', '2027-03-05'],
  ['31/02/2027', undefined],
  ['Aug-2028', '2028-08-31'],
  ['Feb 28', '2028-02-29'],
  ['08/28', '2028-08-31'],
  ['05-May-28', '2028-05-05'],
  ['5 May 2028 00:00', '2028-05-05'],
  ['123', undefined],
])('the date cell %s', (cell, day) => expect(read(`Name,Rate\nTea,${cell}`)![0].day('trade')).toBe(day))

test('where a list has a 13th month its dates begin with the month', () => {
  // The 31 in the second place settles the order for the whole list, so 5/3/2027 is the 3rd of May
  // here and the 5th of March in the test above.
  const rows = read('Name,Rate\nTea,5/3/2027\nSalt,5/31/2027')!
  expect(rows.map((row) => row.day('trade'))).toEqual(['2027-05-03', '2027-05-31'])
})

test('an old program writes neither é nor Urdu as others do', () => {
  // These bytes are not valid UTF-8, as C7 cannot continue the character that E9 begins, so they
  // have to be read by one byte to a character.
  expect(readFileRows('a.csv', Uint8Array.of(0x63, 0xe9, 0xbd, 0xc7))[0].cells).toEqual(['cé½ا'])
})

// The content decides, not the ending of the name. `toThrow` looks for the reason as a part of the
// message.
test.each([
  ['list.xlsx', strToU8('name,rate'), 'kharab'],
  ['list.xlsx', Uint8Array.of(0xd0, 0xcf, 0x11, 0xe0), 'purani'],
  ['photo.csv', Uint8Array.of(0x89, 0x50, 0, 0), 'file nahi'],
])('%s that is something else is refused in words', (name, bytes, reason) => {
  expect(() => readFileRows(name, bytes)).toThrow(reason)
})

/**
 * The order of the keys counts: at the same rank of words cost takes its column before sale, and
 * `shown` lists cost and sale first, as the slice below expects.
 */
const prices = {
  words: { cost: costWords, sale: saleWords, stock: ['closing', 'stock', 'qty'], name: nameWords },
  required: ['name'],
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
  ['Rate Per Dozen,Pc Rate', '-c'],
  ['Cost/Doz,Ctn Rate', '--'],
  ['Sale Rate,Sale Rate', '-?'],
])('of the headings "%s" the rates are read from %s', (headings, read) => {
  const file = parseCsvRows(`Item Name,${headings}\nTea,400,470`)
  const { fields } = shownColumns(file, prices)
  const letter = (place?: number) => (place === undefined ? '-' : 'abc'[place])
  // An open field has no place, so `isOpen` is asked first; otherwise it would show as "-".
  expect(
    fields
      .map(({ place, isOpen }) => (isOpen ? '?' : letter(place)))
      .slice(0, 2)
      .join(''),
  ).toBe(read)
})

// "W/Sale Price" and "WHOLESALERATE" are reduced to "ws price" and "ws rate", in which the word
// "sale" is no longer found.
test.each([
  ['Item Code,Bar Code,Item Description,Rate', '1,896,Tea,470'],
  ['Product Code,Product,Rate', '1,Tea,470'],
  ['نام,خرید,فروخت', 'Tea,۴۰۰,۴۷۰'],
  ['آئٹم,قیمت خرید,قیمت فروخت', 'Tea,400,470'],
  ['Company Name,Item Name,Wholesale Rate,Retail Rate', 'Sunny,Tea,450,470'],
  ['Item Name,Description,WHOLESALERATE,SALERATE', 'Tea,sweet,450,470'],
  ['Supplier Name,Product,W/Sale Price,Sale Price', 'Ali,Tea,450,470'],
  ['Item Group,Item Description,Pack Rate', 'Drinks,Tea,470'],
  ['Part name,Retail,Maal', 'Tea,470,5640'],
])('the name and the sale rate under "%s"', (headings, cells) => {
  const [row] = sheetRows(parseCsvRows(`${headings}\n${cells}`), prices)!
  expect([row.text('name'), row.number('sale')]).toEqual(['Tea', 470])
})

// An ignored word "old" without a blank before it would also strike out "Household Item" and "Gold
// Item", and no name would be found.
test.each(['Item Discription', 'Household Item', 'Gold Item', 'Samaan'])('"%s" is the heading of names', (heading) => {
  const [row] = sheetRows(parseCsvRows(`${heading},Rate,Disc\nTea,470,5`), prices)!
  expect([row.text('name'), row.number('sale')]).toEqual(['Tea', 470])
})

test('a stock report names pieces, not rates; and the user may say which column is meant', () => {
  const file = parseCsvRows('Item,Opening,Purchase,Sale,Closing,Rate 1,Rate 2\nTea,10,5,3,12,470,450')
  // Opening and Closing together mark a stock report, so Purchase and Sale are blanked. Rate 1 and
  // Rate 2 then fit the sale alike, which leaves it open and undefined.
  const [row] = sheetRows(file, prices)!
  expect([row.number('cost'), row.number('sale'), row.number('stock')]).toEqual([undefined, undefined, 12])
  // Places count from 0, so 5 is "Rate 1" with 470, and -1 takes the stock column away.
  const [chosen] = sheetRows(file, prices, { sale: 5, stock: -1 })!
  expect([chosen.number('sale'), chosen.number('stock')]).toEqual([470, undefined])
})

import { expect, test } from 'vitest'
import { dayKey, dayStart, formatDate } from '#core/formats/dates.ts'
import { amountText, quantityText } from '#core/formats/numberText.ts'
import { initials } from '../pictures/Avatar.tsx'
import { findRecords, isNumberTyped, matchesSearch, recordMeant } from './matchesSearch.ts'
import { amountInWords, numberWords } from './numberWords.ts'
import { periodRange } from './periodRange.ts'
import { dialledNumber, phoneForWhatsApp, whatsAppLink } from './whatsApp.ts'

/** What Enter takes where only one row fits in the list. */
const firstFound = (typed: string, ...texts: string[]) => findRecords(texts, typed, (text) => [text], 1)[0]

/** What Enter takes in a list that is narrowed to today. Each bill has its number, and what only finds it. */
function billMeant(typed: string, today: [string, string[]][], earlier: [string, string[]][]) {
  const found = today.filter((bill) => matchesSearch(typed)(...bill))
  return recordMeant(found, typed, (bill) => bill, { all: [...today, ...earlier] })?.[0]
}

const cases: [what: string, is: unknown, shouldBe: unknown][] = [
  ['an amount, half away from zero', amountText(1234.5), '1,235'],
  ['the same below zero', amountText(-1234.5), '-1,235'],
  ['a rounding by the written decimals', amountText(1.005, 2), '1.01'],
  ['no minus before a rounded 0', amountText(-0.4), '0'],
  ['an amount that is none', amountText(Number.NaN), '0'],
  ['a whole quantity', quantityText(2, 'kg'), '2 kg'],
  ['a sum of quantities', quantityText(0.1 + 0.2), '0.3'],

  ['midnight', formatDate(new Date(2026, 2, 5, 0, 7).getTime(), 'dd/MM/yyyy, hh:mm a'), '05/03/2026, 12:07 AM'],
  ['an afternoon', formatDate(new Date(2026, 4, 5, 13, 7).getTime(), 'd MMM yy HH:mm'), '5 May 26 13:07'],
  ['a day there and back', dayKey(dayStart('2026-03-05')), '2026-03-05'],
  ['an impossible day', dayStart('2026-02-30'), 0],

  ['one word', initials('tiles'), 'TI'],
  ['three words', initials('steel pipe house'), 'SP'],
  ['no name', initials('  '), '?'],
  ['a name in Urdu', initials('حاجی سلیم'), 'حس'],

  ['a mobile number with a dash', phoneForWhatsApp('0300-1234567'), '923001234567'],
  ['with plus and country', phoneForWhatsApp('+92 300 1234567'), '923001234567'],
  ['another country', phoneForWhatsApp('00971501234567'), '971501234567'],
  ['without its 0', phoneForWhatsApp('300 1234567'), '923001234567'],
  ['of Iceland, as long as one without its 0', phoneForWhatsApp('+354 123 4567'), '3541234567'],
  ['a call to one without its 0', dialledNumber('3001234567'), '03001234567'],
  ['the first of two numbers', phoneForWhatsApp('0300-1234567 / 0321-7654321'), '923001234567'],
  ['with only a blank between them', phoneForWhatsApp('0300-1234567 0321-7654321'), '923001234567'],
  ['the first that is whole', phoneForWhatsApp('Dukaan 35761234, ghar +92 300 123 456 7'), '923001234567'],
  ['one number with a slash', phoneForWhatsApp('0300/1234567'), '923001234567'],
  ['a digit too many, which is nobody else’s number', phoneForWhatsApp('0300-12345678'), '9230012345678'],
  ['a 0 behind the country', phoneForWhatsApp('+92 (0)300 1234567'), '923001234567'],
  ['a call to the first of two', dialledNumber('+92 300 1234567, 0321-7654321'), '+923001234567'],
  ['a message', whatsAppLink('92', 'Bill # 12 & baqi').split('text=')[1], 'Bill%20%23%2012%20%26%20baqi'],

  [
    'words with lakh',
    numberWords(12345678),
    'One Crore Twenty-Three Lakh Forty-Five Thousand Six Hundred Seventy-Eight',
  ],
  ['many crores', numberWords(1_500_000_000), 'One Hundred Fifty Crore'],
  ['a negative amount', amountInWords(-250000.4), 'Minus Two Lakh Fifty Thousand Only'],
  ['hardly anything', amountInWords(-0.4), 'Zero Only'],
  ['an exact amount', amountInWords(896.25, { exact: true }), 'Eight Hundred Ninety-Six and Twenty-Five Paisa Only'],

  ['words in any order', matchesSearch('190 CHAI')('Chai Patti 190 g', '8961'), true],
  ['a word that is missing', matchesSearch('chai 950')('Chai Patti 190 g'), false],
  ['a dash that is not stored', matchesSearch('al-madina')('Al Madina Traders'), true],
  ['but that of a number counts', matchesSearch('t-1')('Tahir', '0300-1234567'), false],
  ['a phone written otherwise', matchesSearch('0300 0001234')('Haji Saleem', '0300-0001234'), true],
  ['a phone from an Urdu keyboard', matchesSearch('۰۳۰۰۰۰۰۱۲۳۴')('Haji Saleem', '0300-0001234'), true],
  ['a phone copied from WhatsApp', matchesSearch('\u202a+92 300 0001234\u202c')('Haji Saleem', '0300-0001234'), true],
  ['a phone that was stored so', matchesSearch('0300 0001')('Haji Saleem', '+92 300 0001234'), true],
  ['a packet read with a digit more', matchesSearch('0036000291452')('Ketchup', '036000291452'), true],
  ['an amount as lists show it', matchesSearch('3,000')('Ali', '3000'), true],
  ['the QR code of a bill', matchesSearch('TALLIVO|BILL|A1B-00421|5400|20260214')('A1B-00421', 'Ali'), true],
  ['that of a restaurant bill', matchesSearch('QDBILL|3|1400|20260214')('#3', 'Ali'), true],
  ['that of a ticket', matchesSearch('TALLIVO|ZV|Ticket Invoice|TKT-0004|52000')('TKT-0004', 'Ali'), true],
  ['that of a repair slip', matchesSearch('TALLIVO|MOB|REPAIR|R-12|500')('R-12', 'Ali'), true],
  ["the barcode of another counter's bill", matchesSearch('INV-00421')('INV-0042.1', 'Ali'), true],
  ['its QR code, for this bill', isNumberTyped('TALLIVO|HW|INV-0042.1|500')('INV-0042.1'), true],
  ['its QR code, for another', isNumberTyped('TALLIVO|HW|INV-0042.1|500')('INV-0042'), false],
  ['a number before newer ones that begin with it', firstFound('e-7', 'E70', 'E7'), 'E7'],
  ['a number typed without its zeros', firstFound('12', '0129', '0300-0000012', 'K7M-00012'), 'K7M-00012'],
  ['a bill with a sign', firstFound('1', '#21', '#12', '#1'), '#1'],
  ['a name before others that contain it', firstFound('ali ', 'Akbar Ali', 'Ali'), 'Ali'],
  ['a name with a dot that is not stored', firstFound('m. aslam', 'M. Aslam Butt', 'M Aslam'), 'M Aslam'],
  ['a name with a dot at its end', firstFound('noor bros', 'Noor Bros Multan', 'Noor Bros.'), 'Noor Bros.'],
  ['the newest, where none begins so', firstFound('al', 'Khalid', 'Bilal'), 'Khalid'],
  ["last week's bill, not today's with such goods", billMeant('12', [['0015', ['Keel 12']]], [['0012', []]]), '0012'],
  ['nothing asked', matchesSearch(' ')(undefined), true],
]

test.each(cases)('%s', (_, is, shouldBe) => expect(is).toBe(shouldBe))

test('a week is today and the six days before it, whole days', () => {
  const noon = new Date(2026, 2, 3, 12).getTime()
  expect(periodRange('week', noon)).toEqual({
    start: new Date(2026, 1, 25).getTime(),
    end: new Date(2026, 2, 4).getTime() - 1,
  })
  expect(periodRange('yesterday', noon)).toEqual({
    start: new Date(2026, 2, 2).getTime(),
    end: new Date(2026, 2, 3).getTime() - 1,
  })
})

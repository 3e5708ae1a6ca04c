import { expect, test } from 'vitest'
import { readPassportMrz } from './readPassportMrz.ts'

const today = '2026-03-01'
const zone = (born: string, country = 'PAK') =>
  `P<PAKKHAN<<AYESHA<NOOR<<<<<<<<<<<<<<<<<<<<<<\nAB12345<<1${country}${born}4F3105172<<<<<<<<<<<<<<04`

test('reads a zone, also one pasted in small letters with blanks and an empty line', () => {
  const details = {
    passport_no: 'AB12345',
    name: 'AYESHA NOOR KHAN',
    gender: 'F',
    passport_expiry: '2031-05-17',
    nationality: 'Pakistani',
    pax_type: 'Adult',
  }
  expect(readPassportMrz(zone('850214'), today)).toEqual(details)
  expect(
    readPassportMrz(zone('850214').toLowerCase().replace('\n', ' \r\n\r\n a').replace('aab', 'a b'), today),
  ).toEqual(details)
  expect(readPassportMrz(zone('850214', 'GBR'), today)?.nationality).toBe('GBR')
})

test.each([
  ['240401', 'Infant'],
  ['140302', 'Child'],
  ['140301', 'Adult'],
  ['480101', 'Adult'],
  ['260901', 'Adult'],
  ['850231', undefined],
  ['8S0214', undefined],
])('born %s travels as %s', (born, type) => {
  expect(readPassportMrz(zone(born), today)?.pax_type).toBe(type)
})

test('one line is no zone, and a short second line gives what it has', () => {
  expect(readPassportMrz('P<PAKKHAN<<ALI\n\n', today)).toBeUndefined()
  expect(readPassportMrz('P<PAKKHAN\nAB123', today)).toEqual({
    passport_no: 'AB123',
    name: 'KHAN',
    gender: 'M',
    passport_expiry: '',
    nationality: '',
  })
})

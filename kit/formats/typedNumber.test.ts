import { expect, test } from 'vitest'
import { decimalText, fieldProblem, numberProblem, typedNumber } from './typedNumber.ts'

const anyNumber: [text: string, number: number][] = [
  ['5', 5],
  ['0', 0],
  ['.5', 0.5],
  ['5.', 5],
  ['0012', 12],
  ['1.500', 1.5],
  ['500 ', 500],

  ['1,500', 1500],
  ['1,50,000', 150_000],
  ['1,500,000.50', 1_500_000.5],
  ['1 500', 1500],
  ['1 50 000', 150_000],
  ['12 500.50', 12_500.5],
  ['1,5', 1.5],
  ['1,50', 1.5],
  [',5', 0.5],
  ['0,125', 0.125],

  ['1/2', 0.5],
  ['3/4', 0.75],
  ['1 1/2', 1.5],
  ['12 3/8', 12.375],

  ['Rs 500', 500],
  ['Rs. 1,500', 1500],
  ['Rs.500', 500],
  ['Rs. 1,500.50', 1500.5],
  ['PKR 1,50,000/-', 150_000],
  ['500/-', 500],
  ['500 Rs', 500],

  ['۱۲۳٤', 1234],
  ['۱٫۵', 1.5],
  ['1\u06d45', 1.5],
  ['۱۲٬۵۰۰٫۵۰', 12_500.5],
  ['۰،۵', 0.5],
  ['１２', 12],
  ['\u202a500\u202c', 500],
]

const noNumber = [
  ...['10+1', '3x4', '10-5', '2*3', '1/3', '10/2', '1/2/26', '31-11'],
  ...['12k', '1e3', '5%', '2 kg', '500 g', 'SAR 500', '1 lakh', 'kal'],
  ...['1 50', '0300 123 4567', '500\t600', '2.5.1', '1.200,50', '21.30.00', '.', 'Rs'],
  ...['8964000123456', '0000012345670', '012345678905'],
]

const typed = (text: string, allowNegative = false) =>
  [...text].reduce((field, key) => decimalText(field + key, allowNegative), '')

test.each(anyNumber)('"%s" is a number, typed or pasted', (text, number) => {
  expect(typedNumber(typed(text))).toBe(number)
  expect(typedNumber(decimalText(text))).toBe(number)
  expect(numberProblem(decimalText(text))).toBeUndefined()
})

test.each(noNumber)('"%s" is no number: it stays and is refused', (text) => {
  expect([typed(text), decimalText(text)]).toEqual([text, text])
  expect(typedNumber(text)).toBeUndefined()
  expect(numberProblem(text)).toBeTruthy()
})

test('a minus that is not allowed stands alone, and an allowed one makes a number below 0', () => {
  expect([typed('-5'), typed('--5'), decimalText('-5')]).toEqual(['-', '-', '-'])
  // so the program writes it itself
  expect([typed('Rs -500'), decimalText('Rs −500'), decimalText('Rs -500', true)]).toEqual(['-', '-', '-500'])
  expect(typedNumber('-')).toBeUndefined()
  expect([typed('-5', true), decimalText('−1,500', true)].map(typedNumber)).toEqual([-5, -1500])
  expect([typed('--5', true), typed('-5-', true)].map(typedNumber)).toEqual([undefined, undefined])
})

test.each([
  [{}, ['5000', '5.5', '9.375', '1/2'], ['5 kg']],
  [{ whole: true }, ['5', '5000', '0'], ['1.5', '1/2', '2,5']],
  [{ max: 100 }, ['100', '17.5'], ['170']],
])('%o takes %j and refuses %j', (kind, taken, refused) => {
  expect(taken.filter((text) => fieldProblem(text, kind))).toEqual([])
  expect(refused.filter((text) => !fieldProblem(text, kind))).toEqual([])
})

test('what the program wrote itself can be read again', () => {
  for (const number of [0.1 + 0.2, 1e-7, 5.5e-17, -12.5]) expect(typedNumber(String(number))).toBe(number)
  expect(numberProblem('')).toBeUndefined()
})

import { plainDigits, typedNumber } from '#kit/formats/typedNumber.ts'

/** The first spelling of each unit is the program's own. */
const unitSpellings = [
  ['Pcs', 'pc', 'piece', 'pieces', 'no', 'nos', 'adad'],
  ['kg', 'kgs', 'kilo'],
  ['Gram', 'grams', 'gm', 'gms', 'g'],
  ['Ltr', 'l', 'lt', 'litre', 'litres', 'liter', 'liters'],
  ['Darjan', 'dozen', 'doz', 'dzn'],
  ['Packet', 'packets', 'pkt', 'pkts'],
  ['Dabba', 'dabbe', 'box', 'boxes'],
  ['Bag', 'bags'],
  ['Meter', 'meters', 'metre', 'metres', 'mtr', 'm'],
  ['Feet', 'foot', 'ft'],
]

const ownNames = new Map(unitSpellings.flatMap((words) => words.map((word) => [word.toLowerCase(), words[0]])))

/** The program's own spelling of a unit; one that it does not know stays as written. */
export const unitName = (written: string): string => ownNames.get(written.toLowerCase()) ?? written

const currency = '(?:rs|pkr|rupees|rupay|₨)\\b\\.?|₨'
const moneySigns = new RegExp(`^(?:(?:${currency})\\s*)+|(?:\\s*(?:${currency}|/[-=]?|only))+$`, 'gi')

/** The number that people write with its currency or unit: "270 Rs", "1,050/-", "50 kg", "150/kg". */
export function cellNumber(cell: string): { number?: number; unit: string } {
  const text = plainDigits(cell)
  const plain = typedNumber(text)
  if (plain !== undefined || text === '') return { number: plain, unit: '' }
  const amount = text.replace(moneySigns, '')
  const [, figures, unit] = amount.match(/^(.*\d)(?:\/[-=])?\s*(?:\/|per\s)?\s*(\p{L}+|%)\.?$/u) ?? [amount, amount, '']
  return { number: typedNumber(figures.replace(moneySigns, '')), unit: unitName(unit) }
}

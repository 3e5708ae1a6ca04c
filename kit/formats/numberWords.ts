const ones = (
  'Zero One Two Three Four Five Six Seven Eight Nine Ten Eleven Twelve Thirteen Fourteen Fifteen Sixteen Seventeen ' +
  'Eighteen Nineteen'
).split(' ')
const tens = '- - Twenty Thirty Forty Fifty Sixty Seventy Eighty Ninety'.split(' ')
const groups: [size: number, name: string][] = [
  [10_000_000, 'Crore'],
  [100_000, 'Lakh'],
  [1000, 'Thousand'],
  [100, 'Hundred'],
]

/** A whole number from 0 in English words, counted in lakh and crore. */
export function numberWords(number: number): string {
  if (number < 20) return ones[number]
  if (number < 100) return tens[Math.floor(number / 10)] + (number % 10 ? `-${ones[number % 10]}` : '')
  const [size, name] = groups.find(([least]) => number >= least)!
  const rest = number % size
  return `${numberWords(Math.floor(number / size))} ${name}${rest ? ` ${numberWords(rest)}` : ''}`
}

/** An amount as a cheque says it, to the whole rupee: "Two Lakh Fifty Thousand Only". An exact one has its paisa. */
export function amountInWords(amount: number, { exact = false } = {}): string {
  const paisa = exact ? Math.round(Math.abs(amount) * 100) : Math.round(Math.abs(amount)) * 100
  const rest = paisa % 100 ? ` and ${numberWords(paisa % 100)} Paisa` : ''
  return `${amount < 0 && paisa > 0 ? 'Minus ' : ''}${numberWords(Math.floor(paisa / 100))}${rest} Only`
}

/** "1 product", "2 products". */
export const counted = (count: number, one: string): string => `${count} ${one}${count === 1 ? '' : 's'}`

import { numberWords } from './numberWords.ts'

/** An amount as a cheque says it, to the whole rupee: "Two Lakh Fifty Thousand Only". */
export function amountInWords(amount: number): string {
  const rupees = Math.round(Math.abs(amount))
  return `${amount < 0 && rupees > 0 ? 'Minus ' : ''}${numberWords(rupees)} Only`
}

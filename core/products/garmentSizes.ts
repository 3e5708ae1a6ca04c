import { sameName } from '../formats/texts.ts'

const letters = ['XXS', 'XS', 'S', 'M', 'L', 'XL', 'XXL', 'XXXL', 'XXXXL', 'XXXXXL']

/** Letters by their size, then numbers, then words: "S", "M", "3XL", "38", "6-7 saal", "Free". */
function place(size: string): [group: number, rank: number] {
  const name = size.trim().toUpperCase()
  const many = /^([2-5])X([SL])$/.exec(name)
  const letter = letters.indexOf(many ? 'X'.repeat(Number(many[1])) + many[2] : name)
  if (letter >= 0) return [0, letter]
  const number = Number.parseFloat(name)
  return Number.isNaN(number) ? [2, 0] : [1, number]
}

/** Orders sizes as a garment shop hangs them. */
export function compareSizes(a: string, b: string): number {
  const [groupA, rankA] = place(a)
  const [groupB, rankB] = place(b)
  return groupA - groupB || rankA - rankB || a.localeCompare(b)
}

/** A typed size or colour, in the spelling that is known already. The bar divides colour from size in their keys. */
export function knownSpelling(typed: string, known: readonly string[] = []): string {
  const word = typed.replace(/[\s|]+/g, ' ').trim()
  return known.find((other) => sameName(other, word)) ?? word
}

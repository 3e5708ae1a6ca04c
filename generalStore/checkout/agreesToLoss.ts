import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'

/** The line of the question about goods that sell below their cost; none when they do not. */
export const lossLine = (name: string, price: number, cost: number): string[] =>
  price < cost ? [`${name}: ${money(price)} (khareed ${money(cost)})`] : []

/** Asks before a bill loses money; the lines say on what. */
export async function agreesToLoss(lines: readonly string[]): Promise<boolean> {
  const text = `${lines.join('\n')}\n\nNuqsan hoga. Phir bhi bill banayein?`
  return lines.length === 0 || confirm({ title: 'Khareed se kam qeemat!', text, yes: 'Haan, banayein', danger: true })
}

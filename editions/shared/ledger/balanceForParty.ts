import { say } from '#core/formats/say.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'

/** A balance as the party itself reads it. "Lena" and "Dena" are the agency's side, and he would take them for his. */
export function balanceForParty(balance: number): string {
  if (showsAsZero(balance)) return money(0)
  const side = balance > 0 ? say('due to us', 'aap ne dene hain') : say('due to you', 'hum ne dene hain')
  return `${money(Math.abs(balance))} ${side}`
}

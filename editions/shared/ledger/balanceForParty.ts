import { showsAsZero } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { say } from '#kit/texts/say.ts'

export const sideForParty = (balance: number): string =>
  balance > 0 ? say('due to us', 'aap ne dene hain') : say('due to you', 'hum ne dene hain')

/** A balance as the party itself reads it. "Lena" and "Dena" are the agency's side, and he would take them for his. */
export const balanceForParty = (balance: number): string =>
  showsAsZero(balance) ? money(0) : `${money(Math.abs(balance))} ${sideForParty(balance)}`

import { dayKey } from '#core/formats/dates.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { say } from '#kit/texts/say.ts'

interface LateMoney {
  /** what an entry has more than before */
  amount: number
  /** of the entry */
  date: number
  /** it went out */
  isPaid?: boolean
  /** where money of today is written down: "Payments" */
  place: string
}

/** Asks about money that is typed later into an entry of another day, for there it counts as that day's. */
export async function agreesToEarlierDay({ amount, date, isPaid, place }: LateMoney): Promise<boolean> {
  if (!isDue(amount) || dayKey(date) === dayKey(Date.now())) return true
  const [sum, day] = [money(amount), dateText(date)]
  const [was, given] = isPaid ? ['paid', 'diye'] : ['received', 'mile']
  return confirm({
    title: say(`When were ${sum} ${was}?`, `${sum} kab ${given}?`),
    text: say(
      `Typed here, they count as ${was} on ${day}.\n\nIf it was today, go back and write them in ${place}.`,
      `Yahan likhne se ye ${day} ki payment banegi.\n\nAaj ${given} hon to wapas jayein aur ${place} se likhein.`,
    ),
    yes: say('On that day', `Usi din ${given} the`),
    no: say('Back', 'Wapas'),
  })
}

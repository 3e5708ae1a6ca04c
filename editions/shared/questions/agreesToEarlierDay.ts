import { dayKey } from '#core/formats/dates.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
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
  const chosen = await chooseOption({
    title: say(`When were ${sum} ${was}?`, `${sum} kab ${given}?`),
    // an Enter too many on the form must not put today's money on that day
    asksForChoice: true,
    options: [
      { key: 'then', label: say(`On ${day}`, `${day} ko`), icon: 'calendar' },
      {
        key: 'now',
        label: say('Today', 'Aaj'),
        detail: say(`Go back and write them in ${place}.`, `Wapas jayein aur ${place} se likhein.`),
        icon: 'back',
      },
    ],
  })
  return chosen === 'then'
}

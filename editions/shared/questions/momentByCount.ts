import { type Closing, countedUntil, dayRange } from '#core/closing/drawer.ts'
import { dayKey, dayStart, formatDate } from '#core/formats/dates.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'

/** What a form says where that question is open. */
export const beforeOrAfterCount = 'Ginti se pehle ya baad, ye batayein'

/**
 * The moment of cash that is written down late. Where its day was counted before, the user says whether the count had it
 * already; nothing when he goes back.
 */
export async function momentByCount(at: number, closings: readonly Closing[]): Promise<number | undefined> {
  const closing = closings.find(({ day }) => day === dayKey(at))
  if (!closing) return at
  const counted = countedUntil(closing)
  // counted on a later day, as its evening had left it
  if (counted === dayRange(dayStart(closing.day)).end) return at
  const chosen = await chooseOption({
    title: 'Ginti se pehle ya baad?',
    subtitle: `Galla ${formatDate(counted, 'hh:mm a')} par gina gaya tha. Ye lena dena us se pehle hua ya baad mein?`,
    // an Enter too many on the form must not answer
    asksForChoice: true,
    options: [
      { key: 'before', label: 'Pehle' },
      { key: 'after', label: 'Baad mein' },
    ],
  })
  return chosen && (chosen === 'before' ? Math.min(at, counted) : Math.max(at, counted + 1))
}

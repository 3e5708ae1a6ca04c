import type { Doubt } from '#kit/overlays/doubted.tsx'
import { say } from '#kit/texts/say.ts'

/** Something is bought without a cost: goods for the stock, a ticket. `names` says what, where there is more than one. */
export const noCost = (field: string, names: readonly string[] = []): Doubt => ({
  title: say('No purchase price', 'Khareed qeemat nahi likhi'),
  text:
    (names.length > 0 ? `${listed(names)}\n\n` : '') +
    say(
      'The whole selling price will show as profit. Save anyway?',
      'Bechne ki poori qeemat munafa dikhegi. Phir bhi save karein?',
    ),
  yes: say('Yes, save', 'Haan, save karein'),
  field,
})

/** The same, for a row of an import. */
export const noCostWarning = 'khareed qeemat nahi, bikne par poori qeemat munafa dikhegi'

const listed = (names: readonly string[]): string =>
  names.slice(0, 5).join(', ') + (names.length > 5 ? ` +${names.length - 5}` : '')

import { accepted } from '#core/database/refusal.ts'
import { notice } from '#kit/overlays/notice.ts'
import { say } from '#kit/texts/say.ts'
import { confirmDemo } from './confirmDemo.ts'

/** Fills an empty shop with sample records, if the user wants them; `text` says which. */
export async function addDemo(text: string, fill: () => Promise<unknown>): Promise<void> {
  const later = say('You can delete them later.', 'Baad mein delete kar sakte hain.')
  if (!(await confirmDemo(`${text} ${later}`))) return
  accepted(await fill())
  notice(say('Demo data added', 'Demo data ban gaya'))
}

import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { notice } from '#kit/overlays/notice.ts'
import { confirmDemo } from './confirmDemo.ts'

/** Fills an empty shop with sample records, if the user wants them; `text` says which. */
export async function addDemo(text: string, fill: () => Promise<unknown>): Promise<void> {
  if (!(await confirmDemo(text))) return
  accepted(await fill())
  notice(say('Demo data added', 'Demo data ban gaya'))
}

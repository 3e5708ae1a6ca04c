import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { say } from '#kit/texts/say.ts'
import type { sharedData } from '../data.ts'
import { confirmDemo } from './confirmDemo.ts'
import { demoNote } from './demoData.ts'

/** Fills an empty shop with sample records, if the user wants them; `text` says which. */
export async function addDemo(text: string, fill: () => Promise<unknown>): Promise<void> {
  const later = say('You can remove them in the settings.', 'Baad mein Settings se hata sakte hain.')
  if (!(await confirmDemo(`${text} ${later}`))) return
  accepted(await fill())
  notice(say('Demo data added', 'Demo data ban gaya'))
}

/** For the settings, while there are sample records. `remove` is for a kind that checks a right. */
export const removeDemoAction = (
  shop: ShopController,
  remove = () => shop.calls<typeof sharedData>('shared').takeBackDemo(),
): PageAction | false =>
  shop.docs.get(demoNote, demoNote.prefix) !== undefined && {
    label: say('Remove demo data', 'Demo data hatayein'),
    icon: 'delete',
    async run() {
      const title = say('Remove demo data?', 'Demo data hatayein?')
      const text = say(
        'All sample records are removed. Your own entries stay, and the samples that they name.',
        'Misal ke tamam records hat jayenge. Aap ki apni entries rahengi, aur misal ke woh records bhi jin par woh bani hain.',
      )
      if (!(await confirm({ title, text, yes: say('Remove', 'Hatayein'), danger: true }))) return
      const kept = accepted(await remove())
      notice(
        kept > 0
          ? say(
              `Removed. ${kept} stay, because your entries use them.`,
              `Demo data hat gaya. ${kept} records rahe, aap ki entries un par hain.`,
            )
          : say('Demo data removed', 'Demo data hat gaya'),
      )
    },
  }

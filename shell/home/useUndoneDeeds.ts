import { accepted } from '#core/database/refusal.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { undoneDeeds } from '#core/sync/undoneDeeds.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import type { Alert } from '#kit/menus/openAlerts.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { say } from '#kit/texts/say.ts'

/** What two counters did and the shop counted once. `see` opens one, and gives false for the target of another alert. */
export function useUndoneDeeds(): { alerts: Alert[]; see: (target: string) => boolean } {
  const shop = useShopController()
  const list = useDocs(undoneDeeds)
  const alerts = list.rows.map(
    ({ uid, deed, at }): Alert => ({
      icon: 'warning',
      tone: 'danger',
      title: deed,
      detail: `${dateTimeText(at)}: ${say('done at two counters, counted once', 'do counter par hua, aik dafa gina gaya')}`,
      target: uid,
    }),
  )
  async function ask(uid: string, title: string): Promise<void> {
    const text = say(
      'This was done at two counters and is counted once. If money or goods changed hands twice, enter the difference.',
      'Ye kaam do counter par hua, hisaab mein aik hi dafa gina gaya. Agar paise ya maal do dafa diye ya liye gaye hain to farq alag se likhein.',
    )
    if (await confirm({ title, text, yes: say('Seen', 'Dekh liya'), no: say('Later', 'Baad mein') }))
      accepted(await shop.db.deleteDoc(undoneDeeds.collection, uid))
  }
  const see = (target: string) => {
    const undone = list.get(target)
    if (undone) void ask(target, undone.deed)
    return undone !== undefined
  }
  return { alerts, see }
}

/*
 * Turns the stored `undoneDeeds` documents into alerts and lets the user put one away after
 * reading it. The uid of a document is the target of its alert, so `see` finds the document again
 * from the target alone. Confirming deletes the document, and the alert goes when the list no
 * longer has it.
 */
import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { undoneDeeds } from '#core/sync/undoneDeeds.ts'
import { dateTimeText } from '#kit/formats/dateText.ts'
import type { Alert } from '#kit/menus/openAlerts.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'

/**
 * These are functions, so `say` runs when the alerts are built and not once when the module loads.
 */
const both = () => say('done at two counters, both count', 'do counter par hua, dono hisaab mein hain')
const once = () => say('done at two counters, counted once', 'do counter par hua, aik dafa gina gaya')

/** What two counters did before they had heard of each other. `see` opens one, and gives false for the target of another alert. */
export function useUndoneDeeds(): { alerts: Alert[]; see: (target: string) => boolean } {
  const shop = useShopController()
  const list = useDocs(undoneDeeds)
  const alerts = list.rows.map(
    ({ uid, deed, at, by }): Alert => ({
      icon: 'warning',
      tone: 'danger',
      title: deed,
      detail: `${dateTimeText(at)}: ${by ? once() : both()}`,
      target: uid,
    }),
  )
  // The document is deleted only after 'Seen'. 'Later' leaves it, and so the alert stays.
  async function ask(uid: string, title: string): Promise<void> {
    const text = say(
      'Two counters did this before they had heard of each other. See that the books have what was really paid and given.',
      'Do counter ne ye aik doosre ki khabar se pehle kiya. Dekh lein ke hisaab mein wohi paise aur maal hain jo waqai diye ya liye gaye.',
    )
    if (await confirm({ title, text, yes: say('Seen', 'Dekh liya'), no: say('Later', 'Baad mein') }))
      accepted(await shop.db.deleteDoc(undoneDeeds.collection, uid))
  }
  const see = (target: string) => {
    const undone = list.get(target)
    if (undone) void ask(target, undone.deed)
    // Answers at once, without waiting for the dialog, since the caller only needs to know whose
    // target it was.
    return undone !== undefined
  }
  return { alerts, see }
}

import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import { say } from '#kit/texts/say.ts'
import { agencyCalls } from '../agency.ts'
import { watchAdvance } from '../ledger/watchAdvance.ts'
import type { BinKind } from './operations.ts'

interface Binned {
  kind: BinKind
  uid: string
  /** the record in a few words */
  what: string
  /** in whose account its money may become free */
  buyer?: string
  keepsMoney?: boolean
}

/** Deletes a record without a question: one press brings it back, and later the recycle bin does. */
export async function moveToBin(shop: ShopController, { kind, uid, what, buyer = '', keepsMoney }: Binned) {
  const calls = agencyCalls(shop)
  const staysInAccount = watchAdvance(shop, buyer)
  accepted(await calls.softDeleteDoc(kind, uid, keepsMoney))
  showFeedbackAnimation({
    kind: 'deleted',
    title: say('Moved to Recycle Bin', 'Recycle Bin mein chala gaya'),
    detail: what,
    note: staysInAccount() || undefined,
    // money that stays in the account may have paid another ticket by now
    next: keepsMoney
      ? []
      : [
          {
            label: say('Undo', 'Wapas lein'),
            icon: 'undo',
            run: async () => accepted(await calls.restoreDeletedDoc(kind, uid)),
          },
        ],
  })
}

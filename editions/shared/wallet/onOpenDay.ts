import { accepted, type Refused, refusalOf } from '#core/database/refusal.ts'
import { dayKey } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { closedDayText, closedTodayText, type reopenWalletDay } from './walletClosing.ts'

/** What a phone shop, too, calls of the wallet's operations. */
interface ClosingData {
  name: 'wallet'
  operations: [{ writes: { reopenWalletDay: typeof reopenWalletDay } }]
}

/**
 * Writes an entry. A customer may come after the closing: then the user is asked whether to open the day again for him, and what
 * he has typed is saved all the same. `at` is a moment of the entry's day.
 */
export async function onOpenDay<Result>(
  shop: ShopController,
  write: () => Promise<Result | Refused>,
  at = Date.now(),
): Promise<Result | Refused> {
  const answer = await write()
  const reason = refusalOf(answer)
  if (reason !== closedDayText && reason !== closedTodayText) return answer
  const agrees = await confirm({
    title: 'Closing ho chuki hai',
    text: 'Galla baad mein phir gin kar din band karein.',
    yes: 'Din dobara khol kar save karein',
  })
  if (!agrees) return answer
  accepted(await shop.calls<ClosingData>('wallet').reopenWalletDay(dayKey(at)))
  return write()
}

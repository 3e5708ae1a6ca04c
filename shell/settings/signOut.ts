import { signOutAndFlush } from '../../core/account/signOutAndFlush.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { confirm } from '../../kit/overlays/confirm.tsx'

/** Signs the user out. Unsent changes would be lost, so the user must confirm when there are any. */
export async function signOut(shop: ShopController): Promise<void> {
  const unsent = await signOutAndFlush(shop, false)
  if (unsent === 0) return
  const force = await confirm({
    title: `${unsent} tabdeeliyan server par nahi gayin`,
    text: 'Abhi sign out karne par woh hamesha ke liye mit jayengi. Internet ya server chalne par dobara koshish karein.',
    yes: 'Mita kar sign out',
    no: 'Ruk jayein',
    danger: true,
  })
  if (force) await signOutAndFlush(shop, true)
}

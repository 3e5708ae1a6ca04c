/*
 * Asks before filling the shop with sample data, and passes the call's answer through `accepted`
 * before the success notice.
 */
import { accepted } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirmDemo } from '#editions/shared/settings/confirmDemo.ts'
import { notice } from '#kit/overlays/notice.ts'
import { pharmacyCalls } from '../kind.ts'

export async function askDemoData(shop: ShopController): Promise<void> {
  const text = 'Shifa Medical Store ki misal: dawaiyan, distributors, customers aur bills ban jayen ge.'
  // A declined question ends here, before the call that writes.
  if (!(await confirmDemo(text))) return
  accepted(await pharmacyCalls({ shop }).fillDemoShop())
  notice('Demo data ban gaya')
}

import { accepted } from '../../../core/database/refusal.ts'
import type { ShopController } from '../../../core/shop/ShopController.ts'
import { confirm } from '../../../kit/overlays/confirm.tsx'
import { notice } from '../../../kit/overlays/notice.ts'
import { medicalCalls } from '../kind.ts'

export async function askDemoData(shop: ShopController): Promise<void> {
  const text = 'Shifa Medical Store ki misal: dawaiyan, distributors, customers aur bills ban jayen ge.'
  if (!(await confirm({ title: 'Demo data?', text, yes: 'Haan' }))) return
  accepted(await medicalCalls({ shop }).fillDemoShop())
  notice('Demo data ban gaya')
}

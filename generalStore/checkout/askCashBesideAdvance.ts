import { exceeds, isPositive } from '#core/formats/tolerances.ts'
import { customerNamed } from '#core/khata/customerNamed.ts'
import { advanceOf } from '#core/khata/openBills.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { askYesNo } from '#kit/overlays/confirm.tsx'

/**
 * The cash that comes in for a bill. Where it is more than the customer's advance leaves open, the user says whether it is
 * new money or that advance, which came in long ago. Nothing when he goes back.
 */
export async function askCashBesideAdvance(
  shop: ShopController,
  bill: { customer: string; toPay: number; cash: number },
): Promise<number | undefined> {
  const advance = advanceOf(customerNamed(shop, bill.customer))
  const open = Math.max(bill.toPay - advance, 0)
  if (!isPositive(advance) || !exceeds(bill.cash, open)) return bill.cash
  const takesAdvance = await askYesNo({
    title: `${bill.customer} ka advance: ${money(advance)}`,
    text: `Bill advance se kaatein${open > 0 ? ` aur baqi ${money(open)} cash lein` : ''}, ya ${money(bill.cash)} abhi naya cash mila?`,
    yes: 'Advance se kaatein',
    no: 'Naya cash mila',
  })
  if (takesAdvance === undefined) return undefined
  return takesAdvance ? open : bill.cash
}

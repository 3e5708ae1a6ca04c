import { roundMoney } from '../formats/rounding.ts'
import { isPositive } from '../formats/tolerances.ts'
import { buyerNow } from '../khata/customerNamed.ts'
import { billNow } from '../khata/openBills.ts'
import { lostOn } from '../sales/returns/lostOf.ts'
import type { Sale } from '../sales/sale.ts'
import type { ShopController } from '../shop/ShopController.ts'

/** What was `forgiven` is settled, but was never paid. */
export type PaperBill = Sale & { forgiven?: number }

/** The bill as it stands now, for a paper that calls nothing paid but what was paid. */
export function billOnPaper(shop: ShopController, sale: Sale): PaperBill {
  const now = { ...billNow(shop, sale), ...buyerNow(shop, sale) }
  const settled = now.amountPaid - sale.amountPaid
  const forgiven = isPositive(settled) ? roundMoney(Math.min(lostOn(shop, sale), settled)) : 0
  return isPositive(forgiven) ? { ...now, amountPaid: roundMoney(now.amountPaid - forgiven), forgiven } : now
}

export const forgivenLabel = 'Maaf kiye'

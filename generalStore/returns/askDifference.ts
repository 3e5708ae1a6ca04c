import { refuse } from '#core/database/refusal.ts'
import { isOverpaid, isPositive } from '#core/formats/tolerances.ts'
import { advanceOf } from '#core/khata/openBills.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { askCashBesideAdvance } from '#editions/shared/questions/askCashBesideAdvance.ts'
import { paidTooMuch } from '#editions/shared/questions/paidTooMuch.ts'
import type { Exchange } from './useExchange.ts'

export const paidNowLabel = 'Abhi diye (baqi khate mein)'

/**
 * How the customer pays the difference of an exchange: what he has in his khata from an advance, or has paid of this bill's
 * udhaar since, is no new money. Nothing when the user went back.
 */
export async function askDifference(
  shop: ShopController,
  { sale, input, khata }: Pick<Exchange, 'sale' | 'input' | 'khata'>,
  toPay: number,
): Promise<Pick<Exchange['input'], 'onKhata' | 'paidNow'> | undefined> {
  const { onKhata, paidNow, byBank } = input
  const asTyped = { onKhata, paidNow }
  if (toPay <= 0 || (byBank && !onKhata && !isPositive(khata.paid))) return asTyped
  if (onKhata && isOverpaid(paidNow, toPay)) refuse(paidTooMuch(toPay, 'Udhaar wasool'), paidNowLabel)
  const customer = sale.customerUid ? shop.customers.byUid(sale.customerUid) : undefined
  const typed = onKhata ? paidNow : toPay
  const advance = advanceOf(customer) + khata.paid
  const cash = await askCashBesideAdvance({ customer: customer?.name, advance, toPay, cash: typed })
  if (cash === undefined) return undefined
  return cash === typed ? asTyped : { onKhata: true, paidNow: cash }
}

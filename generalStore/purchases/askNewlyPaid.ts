import type { Refused } from '#core/database/refusal.ts'
import type { Supplier } from '#core/khata/party.ts'
import { partyCalled } from '#core/khata/partyCalled.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { askCashBesideAdvance } from '#editions/shared/questions/askCashBesideAdvance.ts'
import { doubted } from '#kit/overlays/doubted.tsx'
import { sameAmount } from './sameAmount.ts'

/** What the supplier gets now: what he had in advance is not paid again. Nothing when the user went back. */
export const askNewlyPaid = async (
  supplier: Supplier | undefined,
  toPay: number,
  paid: number,
): Promise<number | undefined> =>
  supplier
    ? askCashBesideAdvance({ supplier: supplier.name, advance: -supplier.balanceToGive, toPay, cash: paid })
    : paid

/** The same for the first stock of a new product or article, whose bill may be in the supplier's khata as an amount. */
export async function askPaidForFirstStock(
  shop: ShopController,
  { supplierName, paid }: { supplierName?: string; paid: number },
  total: number,
): Promise<number | Refused> {
  const supplier = partyCalled(shop.suppliers.rows, supplierName ?? '')
  const refused = await doubted(supplier && sameAmount(shop, supplier, total, true))
  if (refused) return { refused }
  return (await askNewlyPaid(supplier, total, paid)) ?? { refused: 'Payment chunein' }
}

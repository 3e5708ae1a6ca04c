import type { ShopController } from '../../shop/ShopController.ts'
import type { Sale } from '../sale.ts'
import { exchangesOf, saleExtras, saleExtrasUid } from '../saleExtras.ts'

/** When the oldest goods on one of the customer's `bills` were sold: an exchange may have put them there from an earlier one. */
export function goodsSoldAt(shop: ShopController, bill: Sale, bills: readonly Sale[]): number {
  const [exchange] = exchangesOf(shop.docs.get(saleExtras, saleExtrasUid(bill.uid)))
  const earlier = exchange && bills.find(({ billNumber }) => billNumber === exchange.exFrom)
  return earlier && earlier.timestamp < bill.timestamp ? goodsSoldAt(shop, earlier, bills) : bill.timestamp
}

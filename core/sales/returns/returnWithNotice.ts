import { accepted } from '../../database/refusal.ts'
import type { ShopController } from '../../shop/ShopController.ts'

/** Takes a whole bill back and says so; false when it came back before. */
export async function returnWithNotice(shop: ShopController, saleId: number): Promise<boolean> {
  const isReturned = accepted(await shop.db.returnBill(saleId))
  shop.ports.notice(isReturned ? 'Bill returned: stock restored' : 'This bill was already returned', !isReturned)
  return isReturned
}

import { exceeds } from '#core/formats/tolerances.ts'
import type { Product } from '#core/products/product.ts'
import { unitStock } from '#core/serials/imeiRecord.ts'
import { unitNumberWord, usesSerials } from '#core/serials/imeiRules.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { kindOf } from '#core/shop/shopOptions.ts'

/** Why so many cannot be taken out of the stock of a model: its phones would stay in the list of those in stock. */
export function leavesByNumber(shop: ShopController, { id, uid }: Product, taken: number): string | undefined {
  const numbered = shop.tallies.get(unitStock.byProduct, uid)
  const others = (shop.products.get(id)?.stockQuantity ?? 0) - numbered
  if (taken <= 0 || numbered <= 0 || !exceeds(taken, others)) return undefined
  const word = unitNumberWord(usesSerials(kindOf(shop)))
  return `Mobile apne ${word} se stock se nikalta hai: Mobiles (${word} Stock) mein use kholein.`
}

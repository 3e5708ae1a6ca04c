import { accepted } from '#core/database/refusal.ts'
import { blockedImeis } from '#core/serials/imeiRecord.ts'
import { normalizeImei } from '#core/serials/imeiRules.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { hasSerials } from '../phoneShop.ts'

const keyOf = (shop: ShopController, imei: string) => blockedImeis.keyOf(normalizeImei(imei, hasSerials(shop)))

/** The entry of the first of these numbers that is blocked. */
export const findBlockedImei = (shop: ShopController, ...numbers: string[]) =>
  numbers.map((imei) => shop.docs.get(blockedImeis, keyOf(shop, imei))).find(Boolean)

export async function blockImei(shop: ShopController, numbers: readonly string[], reason: string): Promise<void> {
  const entries = numbers
    .filter(Boolean)
    .map((imei) => blockedImeis.write({ imei, reason: reason.trim(), at: Date.now() }, keyOf(shop, imei)))
  accepted(await shop.db.writeDocs(entries))
}

export async function unblockImei(shop: ShopController, ...numbers: string[]): Promise<void> {
  for (const imei of numbers) {
    const entry = findBlockedImei(shop, imei)
    if (entry) accepted(await shop.db.deleteDoc(blockedImeis.collection, entry.uid))
  }
}

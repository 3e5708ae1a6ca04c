/*
 * Asks first, then overwrites the logo's document with an empty picture. It is the same document
 * that holds a chosen logo, so no second record appears.
 */
import { accepted } from '../../core/database/refusal.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { shopLogos, shopLogoUid } from '../../core/shop/shopLogo.ts'
import { confirm } from '../../kit/overlays/confirm.tsx'
import { logoTexts } from './logoTexts.ts'

export async function removeShopLogo(shop: ShopController): Promise<void> {
  const { removeTitle, removeText, no, yes } = logoTexts(shop)
  if (await confirm({ title: removeTitle, text: removeText, no, yes }))
    accepted(await shop.db.upsertDoc(shopLogos.write({ picture: '' }, shopLogoUid)))
}

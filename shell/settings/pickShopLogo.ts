/*
 * Takes a photo from the user, checks its size and stores it as the shop's logo. A refused or
 * failed write ends in a notice, not in an error for the caller.
 */
import { accepted } from '../../core/database/refusal.ts'
import { errorText } from '../../core/formats/texts.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { shopLogos, shopLogoUid } from '../../core/shop/shopLogo.ts'
import { pickPhoto } from '../../kit/files/pickPhoto.ts'
import { notice } from '../../kit/overlays/notice.ts'
import { logoTexts } from './logoTexts.ts'

const mostBytes = 150_000

/** Lets the user choose the picture that stands on everything the shop prints. */
export async function pickShopLogo(shop: ShopController): Promise<void> {
  const texts = logoTexts(shop)
  const photo = await pickPhoto({ side: 360, quality: 88 })
  if (!photo) return
  // Checked before the write, so a picture that is too big leaves the current logo untouched;
  // exactly 150,000 bytes still pass.
  if (photo.bytes > mostBytes) return notice(texts.tooBig, true)
  try {
    accepted(await shop.db.upsertDoc(shopLogos.write({ picture: photo.url }, shopLogoUid)))
    notice(texts.added)
  } catch (error) {
    notice(texts.failed + errorText(error), true)
  }
}

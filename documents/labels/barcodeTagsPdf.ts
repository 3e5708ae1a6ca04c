import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { saveFile } from '../files/saveFile.ts'
import { makePdf } from '../pdf/makePdf.ts'
import type { Tag } from './Tag.ts'

/** Saves barcode tags as the shop has set them up: its own stickers, else the plain sheet. Without tags no file. */
export async function barcodeTagsPdf(shop: ShopController, tags: readonly Tag[]): Promise<void> {
  if (!tags.some(({ copies }) => copies > 0)) return
  const shopName = shop.prefs.businessName.trim() || 'Tallivo'
  const layout = settingsOf(shop).stk
  const title = layout.on ? 'Barcode Stickers' : 'Barcode Tags PDF Sheet'
  const pdf = layout.on
    ? await makePdf(title, 'stickers', { shopName, layout, tags })
    : await makePdf(title, 'tagSheet', { shopName, tags })
  const stem = layout.on ? 'Stickers' : 'Barcode_Tags'
  if (pdf) saveFile(pdf, 'application/pdf', `${stem}_${Date.now()}.pdf`, title)
}

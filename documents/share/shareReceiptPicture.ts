/*
 * Renders a receipt with the shop's logo as a PNG and shares it under a caption of shop, bill and
 * total. The caption and file name are exported for other ways of sending the same picture.
 */
import { fileStem, type ReceiptData, type ReceiptStyle, totalText } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withShopLogo } from '#core/shop/shopLogo.ts'
import { renderReceiptPicture } from '../picture/renderReceiptPicture.ts'
import { shareFile } from './shareFile.ts'

export const receiptCaption = (receipt: ReceiptData): string =>
  `${receipt.shopName} • ${receipt.title} ${receipt.billNo} • ${totalText(receipt)}`

export const receiptFileName = (receipt: ReceiptData, style: ReceiptStyle): string =>
  `${fileStem(receipt)}_${style}.png`

/** Shares a receipt in one style; true when it went out or was saved. */
export async function shareReceiptPicture(
  shop: ShopController,
  receipt: ReceiptData,
  style: ReceiptStyle,
  caption = receiptCaption(receipt),
): Promise<boolean> {
  // A failure to render is not caught here and reaches the caller.
  const { png } = await renderReceiptPicture(withShopLogo(shop, receipt), style)
  const outcome = await shareFile(png, receiptFileName(receipt, style), caption)
  // Only a cancelled or failed share gives false.
  return outcome === 'shared' || outcome === 'saved'
}

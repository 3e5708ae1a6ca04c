import type { ReceiptData } from '../../core/receipts/receipt.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { withShopLogo } from '../../core/shop/shopLogo.ts'
import type { RenderedPicture } from '../picture/RenderedPicture.ts'
import { renderReceiptPicture } from '../picture/renderReceiptPicture.ts'
import { slipStyle } from '../receipt/receiptStyles.ts'
import { printPictureSlip } from './printPictureSlip.ts'
import { printTextSlip } from './printTextSlip.ts'

export interface Slip {
  /** the designed form; none prints the text */
  receipt?: ReceiptData
  text: () => string
}

/**
 * Prints slips as one job: as designed receipts, or as plain text where the shop wants that or a picture cannot be drawn.
 */
export async function printReceipts(
  shop: ShopController,
  slips: readonly Slip[],
  title: string,
  textPaper = shop.prefs.paperSize,
): Promise<void> {
  const pictures = shop.prefs.designReceipt ? await drawn(shop, slips) : undefined
  if (pictures) await printPictureSlip(pictures, shop.prefs.paperSize, title)
  else
    await printTextSlip(
      slips.map(({ text }) => text()),
      textPaper,
      title,
    )
}

async function drawn(shop: ShopController, slips: readonly Slip[]): Promise<RenderedPicture[] | undefined> {
  const style = slipStyle(shop.prefs.paperSize)
  try {
    const pictures: RenderedPicture[] = []
    for (const { receipt } of slips) {
      if (!receipt) return undefined
      pictures.push(await renderReceiptPicture(withShopLogo(shop, receipt), style, true))
    }
    return pictures
  } catch (error) {
    console.error('A slip is printed as text, its picture could not be drawn.', error)
    return undefined
  }
}

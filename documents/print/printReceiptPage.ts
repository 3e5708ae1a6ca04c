import type { ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withShopLogo } from '#core/shop/shopLogo.ts'
import { renderReceiptPicture } from '../picture/renderReceiptPicture.ts'
import { receiptWidth, slipStyle } from '../receipt/receiptStyles.ts'
import { receiptWidgetFor } from '../receipt/receiptWidgetFor.tsx'
import { inStrips, pictureSlipStyles } from './printPictureSlip.ts'
import { printWidget } from './printWidget.ts'

/** fills the sheet; slightly under 297 mm, or an empty page would follow */
const onePage = 'body>*{min-height:296.8mm!important}'

/** What a design marks as `data-rows` may be parted between its rows. The thanks at its foot could take a sheet for themselves. */
const manyPages =
  'body>*>*,[data-rows]>*{break-inside:avoid}body>*>:has([data-rows]){break-inside:auto}body>*>footer{display:none}'

/** Prints a document in its A4 form, or as a slip where the printer has no such paper. */
export function printReceiptPage(shop: ShopController, receipt: ReceiptData, title: string): Promise<unknown> {
  const { paperSize } = shop.prefs
  const shown = withShopLogo(shop, receipt)
  return printWidget(shop, receiptWidgetFor(shown, 'a4'), {
    title,
    width: receiptWidth(receipt, 'a4'),
    onePage,
    manyPages,
    slip: async () => ({
      page: await inStrips(await renderReceiptPicture(shown, slipStyle(paperSize), true)),
      styles: `.slip{margin:0 auto;padding-top:4mm}${pictureSlipStyles(paperSize)}`,
    }),
  })
}

import type { ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withShopLogo } from '#core/shop/shopLogo.ts'
import { receiptWidth } from '../receipt/receiptStyles.ts'
import { receiptWidgetFor } from '../receipt/receiptWidgetFor.tsx'
import { printWidget } from './printWidget.ts'

/** fills the sheet; slightly under 297 mm, or an empty page would follow */
const onePage = 'body>*{min-height:296.8mm!important}'

/** What a design marks as `data-rows` may be parted between its rows. */
const manyPages = 'body>*>*,[data-rows]>*{break-inside:avoid}body>*>:has([data-rows]){break-inside:auto}'

/** Prints a document in its A4 form. */
export const printReceiptPage = (shop: ShopController, receipt: ReceiptData, title: string): Promise<unknown> =>
  printWidget(shop, receiptWidgetFor(withShopLogo(shop, receipt), 'a4'), {
    title,
    width: receiptWidth(receipt, 'a4'),
    onePage,
    manyPages,
  })

import type { ReceiptData } from '../../core/receipts/receipt.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { withShopLogo } from '../../core/shop/shopLogo.ts'
import { stylesOf } from '../picture/stylesOf.ts'
import { withDrawnWidget } from '../picture/withDrawnWidget.ts'
import { receiptWidth } from '../receipt/receiptStyles.ts'
import { receiptWidgetFor } from '../receipt/receiptWidgetFor.tsx'
import { openPrintDialog } from './openPrintDialog.ts'
import { runPrint } from './printing.ts'

const paper = { width: 210, height: 297, margin: 0 }

/** fills the sheet; slightly under 297 mm, or an empty page would follow */
const onePage = 'body>*{width:210mm!important;min-height:296.8mm!important}'

/**
 * A long document goes on over further sheets, each with its number; what a design marks as `data-rows` may be parted
 * between its rows.
 */
const manyPages =
  '@page{margin:10mm 0;@bottom-right{content:counter(page) " / " counter(pages);padding-right:8mm;font:9pt Roboto}}' +
  '@page :first{margin-top:0}body>*{width:210mm!important;min-height:0!important}' +
  'body>*>*,[data-rows]>*{break-inside:avoid}body>*>:has([data-rows]){break-inside:auto}'

/** Prints a document in its A4 form. */
export const printReceiptPage = (shop: ShopController, receipt: ReceiptData, title: string): Promise<unknown> =>
  runPrint(shop, () =>
    withDrawnWidget(receiptWidgetFor(withShopLogo(shop, receipt), 'a4'), receiptWidth(receipt, 'a4'), async (drawn) => {
      const { width, height } = drawn.getBoundingClientRect()
      const fits = height / width <= paper.height / paper.width + 0.001
      await openPrintDialog({
        title,
        paper,
        pages: [drawn.cloneNode(true) as HTMLElement],
        // browsers leave coloured backgrounds out unless they are told
        styles: `${await stylesOf(drawn)}*{print-color-adjust:exact}${fits ? onePage : manyPages}`,
      })
    }),
  )

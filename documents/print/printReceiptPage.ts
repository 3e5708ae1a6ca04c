import type { ReceiptData } from '../../core/records/receipt.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { withShopLogo } from '../../core/shop/shopLogo.ts'
import { renderReceiptPicture } from '../picture/renderReceiptPicture.ts'
import { openPrintDialog } from './openPrintDialog.ts'
import { runPrint } from './printing.ts'

/** Prints a document as an A4 page. */
export const printReceiptPage = (shop: ShopController, receipt: ReceiptData, title: string): Promise<void> =>
  runPrint(shop, async () => {
    const { png } = await renderReceiptPicture(withShopLogo(shop, receipt), 'a4')
    const src = URL.createObjectURL(png)
    try {
      await openPrintDialog({
        title,
        paper: { width: 210, height: 297, margin: 0 },
        pages: [Object.assign(document.createElement('img'), { src })],
        // a long one is made to fit
        styles: 'img{display:block;width:210mm;max-height:297mm;object-fit:contain;object-position:top}',
      })
    } finally {
      URL.revokeObjectURL(src)
    }
  })

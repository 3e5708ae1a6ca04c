import type { ReceiptData } from '../../core/receipts/receipt.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { runPrint } from './printing.ts'
import { printReceipts } from './printReceipts.ts'

interface SlipToPrint {
  title: string
  /** the slip as plain text */
  text: string
  receipt?: ReceiptData
  /** for the text; else that of the printer settings */
  paper?: string
}

/** Prints a document of any edition; the outcome is told to the user. */
export const printSlip = (shop: ShopController, { title, text, receipt, paper }: SlipToPrint): Promise<void> =>
  runPrint(shop, () => printReceipts(shop, [{ receipt, text: () => text }], title, paper))

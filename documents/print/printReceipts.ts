import type { ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { withShopLogo } from '#core/shop/shopLogo.ts'
import { renderReceiptPicture } from '../picture/renderReceiptPicture.ts'
import type { RenderedPicture } from '../picture/renderWidgetPicture.ts'
import { slipStyle } from '../receipt/receiptStyles.ts'
import { printInTurn, runPrint } from './printing.ts'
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
  paper = shop.prefs.paperSize,
): Promise<void> {
  const pictures = shop.prefs.designReceipt ? await drawSlips(shop, slips, paper) : undefined
  if (pictures) await printPictureSlip(pictures, paper, title)
  else
    await printTextSlip(
      slips.map(({ text }) => text()),
      paper,
      title,
    )
}

async function drawSlips(
  shop: ShopController,
  slips: readonly Slip[],
  paper: string,
): Promise<RenderedPicture[] | undefined> {
  const style = slipStyle(paper)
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

interface SlipToPrint {
  title: string
  /** the slip as plain text */
  text: string
  receipt?: ReceiptData
  /** else that of the printer settings */
  paper?: string
}

/** Prints a document of any edition; the outcome is told to the user. */
export const printSlip = (shop: ShopController, slip: SlipToPrint): Promise<boolean> =>
  runPrint(shop, () => printOne(shop, slip))

/** The same for what a customer waits for who was served just now: the one before him may still get his. */
export const printSlipInTurn = (shop: ShopController, slip: SlipToPrint): Promise<boolean> =>
  printInTurn(shop, slip.title, () => printOne(shop, slip))

const printOne = (shop: ShopController, { title, text, receipt, paper }: SlipToPrint): Promise<void> =>
  printReceipts(shop, [{ receipt, text: () => text }], title, paper)

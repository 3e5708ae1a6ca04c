import type { ReceiptData, ReceiptStyle } from '#core/receipts/receipt.ts'
import { receiptStyles, receiptWidth } from '../receipt/receiptStyles.ts'
import { receiptWidgetFor } from '../receipt/receiptWidgetFor.tsx'
import { type RenderedPicture, renderWidgetPicture } from './renderWidgetPicture.ts'

/**
 * A receipt as a picture: sharp enough for a phone when it is shared, one pixel per dot when it is printed, and then
 * slips are pure black and white.
 */
export function renderReceiptPicture(
  receipt: ReceiptData,
  style: ReceiptStyle,
  printing = false,
): Promise<RenderedPicture> {
  return renderWidgetPicture(receiptWidgetFor(receipt, style, printing), {
    width: receiptWidth(receipt, style),
    ratio: printing ? 1 : receiptStyles[style].ratio,
    dither: printing && style.startsWith('thermal'),
  })
}

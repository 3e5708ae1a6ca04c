import type { ReceiptData } from '#core/receipts/receipt.ts'
import { renderReceiptPicture } from '../picture/renderReceiptPicture.ts'
import { a4, newPdf } from './newPdf.ts'

/** A document's A4 design as a PDF of one page, which is longer than A4 where the document is. */
export async function receiptPdf(receipt: ReceiptData): Promise<Blob> {
  const { png, width, height } = await renderReceiptPicture(receipt, 'a4')
  const drawnHeight = (a4.width * height) / width
  const pdf = await newPdf(a4.width, Math.max(a4.height, drawnHeight))
  pdf.addImage(new Uint8Array(await png.arrayBuffer()), 'PNG', 0, 0, a4.width, drawnHeight, undefined, 'FAST')
  return pdf.output('blob')
}

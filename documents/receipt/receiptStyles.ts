import type { ReceiptData, ReceiptStyle } from '#core/receipts/receipt.ts'

interface StyleMeasures {
  /** the design's own width in pixels; on thermal paper, in dots of the printer */
  width: number
  /** pixels of a shared picture for each of them */
  ratio: number
}

export const receiptStyles: Readonly<Record<ReceiptStyle, StyleMeasures>> = {
  digital: { width: 400, ratio: 2.7 },
  thermal58: { width: 384, ratio: 2.5 },
  thermal80: { width: 576, ratio: 2.5 },
  a4: { width: 794, ratio: 2 },
}

/** The air-ticket voucher, which has a design of its own in colour. */
export const isVoucher = (receipt: ReceiptData): boolean => receipt.templateId === 'zv3'

export const receiptWidth = (receipt: ReceiptData, style: ReceiptStyle): number =>
  style === 'digital' && isVoucher(receipt) ? 560 : receiptStyles[style].width

/** The paper that the printer settings name: anything that does not begin with "80" is the narrow roll. */
export const slipStyle = (paper: string): 'thermal58' | 'thermal80' =>
  paper.startsWith('80') ? 'thermal80' : 'thermal58'

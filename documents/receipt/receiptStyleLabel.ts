/*
 * Picks the name of a sending style from one of two tables by the receipt's language, after the
 * voucher's own names.
 */
import { type ReceiptData, type ReceiptStyle, speaksEnglish } from '#core/receipts/receipt.ts'
import { isVoucher } from './receiptStyles.ts'

type Labels = Record<ReceiptStyle, string>

const labels: Labels = {
  digital: 'Rangeen receipt (WhatsApp)',
  thermal58: 'Slip 58mm (tasveer)',
  thermal80: 'Slip 80mm (tasveer)',
  a4: 'A4 bill (poora page)',
}

const englishLabels: Labels = {
  digital: 'Digital receipt (colour)',
  thermal58: 'Slip 58mm (picture)',
  thermal80: 'Slip 80mm (picture)',
  a4: 'A4 invoice (page)',
}

/** What a style is called when the user chooses how to send a receipt. */
export function receiptStyleLabel(style: ReceiptStyle, receipt: ReceiptData): string {
  // Only digital and A4 have voucher names; the thermal styles fall through to the tables below,
  // which also decide their language.
  if (isVoucher(receipt)) {
    if (style === 'digital') return 'Modern voucher (WhatsApp)'
    if (style === 'a4') return 'A4 voucher (page)'
  }
  return (speaksEnglish(receipt) ? englishLabels : labels)[style]
}

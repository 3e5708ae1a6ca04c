import type { ComponentType } from 'react'
import type { ReceiptData } from '../../core/receipts/receipt.ts'

interface TicketEdition {
  /** draws receipts of the voucher template; without it they take the ordinary designs */
  voucher?: ComponentType<{ receipt: ReceiptData; width: number }>
  /** its papers' language: Roman Urdu, else English */
  isUrdu: boolean
}

/** What the air-ticket edition sets when it loads: its receipts differ from those of all other kinds. */
export const ticketEdition: TicketEdition = { isUrdu: false }

/** Whether the user reads about this receipt in English. All other kinds speak Roman Urdu. */
export const speaksEnglish = (receipt: ReceiptData): boolean =>
  receipt.businessType === 'airvane' && !ticketEdition.isUrdu

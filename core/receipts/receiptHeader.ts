import { type BusinessType, kinds } from '../kinds.ts'
import type { ReceiptData } from './receipt.ts'

/** Who prints a receipt. */
export interface ReceiptShop {
  name: string
  address: string
  phone: string
  currency: string
  businessType: BusinessType
}

type Header = Pick<ReceiptData, 'businessType' | 'shopName' | 'tagline' | 'address' | 'phone' | 'currency'>

/** The fields that every receipt has from its shop. */
export const receiptHeader = ({ name, address, phone, currency, businessType }: ReceiptShop): Header => ({
  businessType,
  shopName: name,
  tagline: kinds[businessType].tagline,
  address,
  phone,
  currency,
})

export const receiptDateTime = 'dd/MM/yyyy, hh:mm a'

import type { Buyer } from '../khata/customerNamed.ts'
import { type BusinessType, kinds } from '../kinds.ts'
import { walkInCustomer } from '../sales/sale.ts'
import type { LabelValue, MetaRow, ReceiptData } from './receipt.ts'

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

/** What a paper tells of its customer: in rows on slips and pictures, under his name on the A4 page. */
export function customerLines({ customerPhone, ...buyer }: Buyer): Buyer & { customerRows: MetaRow[] } {
  const customerName = buyer.customerName.trim() || walkInCustomer
  // who is known by his number alone has it once
  const facts: LabelValue[] = [['Mobile', customerPhone === customerName ? '' : customerPhone]]
  return {
    customerName,
    customerPhone: facts.flatMap(([, value]) => value || []).join('\n'),
    customerRows: [['Customer', customerName], ...facts.map((fact) => [...fact, 'offPage'] as const)],
  }
}

export const receiptDateTime = 'dd/MM/yyyy, hh:mm a'

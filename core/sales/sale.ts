import { decimal, flag, integer, text } from '../database/field.ts'
import { type RecordOf, recordTable } from '../database/recordTable.ts'
import { roundMoney, roundTo3Decimals } from '../formats/rounding.ts'
import type { Customer } from '../khata/party.ts'

export const walkInCustomer = 'Walk-in Customer'

/** Whether a bill's customer name means a walk-in customer. */
export function isWalkInName(name: string): boolean {
  const trimmed = name.trim()
  return trimmed === '' || trimmed.toLowerCase() === walkInCustomer.toLowerCase()
}

export const sales = recordTable(
  'sales',
  {
    billNumber: text(),
    timestamp: integer(),
    totalAmount: decimal(),
    discountAmount: decimal(),
    grandTotal: decimal(),
    paymentMethod: text('Cash'),
    cashReceived: decimal(),
    changeGiven: decimal(),
    customerName: text(walkInCustomer),
    customerPhone: text(),
    totalCost: decimal(),
    totalProfit: decimal(),
    isReturned: flag(),
    returnedAt: integer(),
    uid: text(),
    amountPaid: decimal(),
    /** the part left on the customer's account */
    balanceDue: decimal(),
    customerUid: text(),
  },
  { entity: 'sale' },
)

export type Sale = RecordOf<typeof sales>

/** Charges and GST: part of what a customer pays, but neither a sale of goods nor a profit. */
export const additionsOf = (sale: Pick<Sale, 'totalAmount' | 'discountAmount' | 'grandTotal'>): number =>
  roundMoney(sale.grandTotal - sale.totalAmount + sale.discountAmount)

// What a bill changes elsewhere, for this device's own records as for those of the others.

/** What a bill puts on its customer's khata; its return takes it off again. */
export const addedToKhata = (sale: Sale, isReturn: boolean): Pick<Customer, 'balanceToGet' | 'totalPurchases'> => {
  const direction = isReturn ? -1 : 1
  return { balanceToGet: direction * sale.balanceDue, totalPurchases: direction * sale.grandTotal }
}

/** What a line adds to the stock of its product: less than nothing, unless the bill comes back. */
export const addedToStock = ({ quantity }: Pick<SaleItem, 'quantity'>, isReturn: boolean): number =>
  (isReturn ? 1 : -1) * roundTo3Decimals(quantity)

/** Only sync needs them, and they would be nearly half the work of reading all lines at the start. */
const syncKeys = ['uid', 'saleUid'] as const

export const saleItems = recordTable(
  'sale_items',
  {
    saleId: integer(),
    productId: integer(),
    productName: text(),
    quantity: decimal(),
    salePrice: decimal(),
    purchasePrice: decimal(),
    totalPrice: decimal(),
    uid: text(),
    saleUid: text(),
    productUid: text(),
  },
  { autoincrement: true, unlisted: syncKeys },
)

export type StoredSaleItem = RecordOf<typeof saleItems>
/** A line as the page has it. */
export type SaleItem = Omit<StoredSaleItem, (typeof syncKeys)[number]>

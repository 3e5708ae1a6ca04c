/*
 * Makes up a sale that was never entered and turns it into receipt data. The lines become sale
 * items, their sum fills the totals, and the shop's own header is added. Nothing is stored here.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import { saleInvoiceReceipt } from '#core/receipts/saleInvoiceReceipt.ts'
import { receiptShop } from '#core/receipts/saleReceipt.ts'
import { type SaleItem, saleItems, sales } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'

export type SampleItem = [name: string, quantity: number, rate: number]

const groceries: readonly SampleItem[] = [
  ['Aata Chakki 10 kg', 1, 1150],
  ['Cheeni', 5, 145],
  ['Chai Patti 190 g', 1, 475],
]

export const sampleCustomer = { customerName: 'Haji Saleem', customerPhone: '0300-0001234' }

/** A made-up bill with the shop's own header, for the receipt preview. */
export function sampleBill(shop: ShopController, lines = groceries, now = Date.now()): ReceiptData {
  const items = lines.map(sampleLine)
  const total = sumOf(items, (item) => item.totalPrice)
  // Rounds up to whole thousands so that the receipt has change to show: the groceries make 1150 +
  // 725 + 475 = 2350, so 3000 is received and 650 given back. A total of exactly 2000 gives no
  // change.
  const cashReceived = Math.ceil(total / 1000) * 1000
  const sale = sales.make({
    ...sampleCustomer,
    billNumber: 'SAMPLE-1',
    timestamp: now,
    totalAmount: total,
    grandTotal: total,
    amountPaid: total,
    cashReceived,
    changeGiven: cashReceived - total,
    totalCost: total * 0.9,
    totalProfit: total * 0.1,
  })
  return saleInvoiceReceipt({ shop: receiptShop(shop), sale, items })
}

/**
 * Cost is set to nine tenths of the price, in step with the bill's totalCost and totalProfit.
 */
const sampleLine = ([productName, quantity, salePrice]: SampleItem): SaleItem =>
  saleItems.make({
    productName,
    quantity,
    salePrice,
    purchasePrice: salePrice * 0.9,
    totalPrice: salePrice * quantity,
  })

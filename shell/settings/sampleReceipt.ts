import type { BusinessType } from '../../core/kinds.ts'
import type { ReceiptData } from '../../core/receipts/receipt.ts'
import { saleInvoiceReceipt } from '../../core/receipts/saleInvoiceReceipt.ts'
import { receiptShop } from '../../core/receipts/saleReceipt.ts'
import { type SaleItem, saleItems, sales } from '../../core/sales/sale.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { walletTxs } from '../../editions/shared/wallet/walletTx.ts'
import { walletSlipReceipt } from '../../editions/wallet/slips/walletSlipReceipt.ts'

type SampleItem = [name: string, quantity: number, rate: number]

const goods: SampleItem[] = [
  ['Aata Chakki 10 kg', 1, 1150],
  ['Cheeni', 5, 145],
  ['Chai Patti 190 g', 1, 475],
]
const ownGoods: Partial<Record<BusinessType, SampleItem[]>> = {
  computer: [
    ['Laptop Core i5 8th Gen', 1, 58000],
    ['Wireless Mouse', 1, 1200],
    ['SSD 256 GB', 1, 6500],
  ],
  mobile: [
    ['Charger 25W', 1, 1200],
    ['Glass Protector', 2, 250],
    ['Handsfree', 1, 650],
  ],
  garments: [
    ['Kurta Shalwar - Safaid - M', 1, 2850],
    ['Polo Shirt - Neela - L', 2, 1400],
    ['Dupatta', 1, 700],
  ],
}

const customer = { customerName: 'Haji Saleem', customerPhone: '0300-0001234' }

/** A receipt as the shop's customers get it, for the user to look at. */
export function sampleReceipt(shop: ShopController, now = Date.now()): ReceiptData {
  const header = receiptShop(shop)
  if (header.businessType === 'easypaisa') return sampleTransfer(header, now)
  const items = (ownGoods[header.businessType] ?? goods).map(sampleLine)
  const total = items.reduce((sum, item) => sum + item.totalPrice, 0)
  const cashReceived = Math.ceil(total / 1000) * 1000
  const sale = sales.make({
    ...customer,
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
  return saleInvoiceReceipt({ shop: header, sale, items })
}

const sampleLine = ([productName, quantity, salePrice]: SampleItem): SaleItem =>
  saleItems.make({
    productName,
    quantity,
    salePrice,
    purchasePrice: salePrice * 0.9,
    totalPrice: salePrice * quantity,
  })

function sampleTransfer(header: ReturnType<typeof receiptShop>, now: number): ReceiptData {
  const data = {
    type: 'sale',
    accountName: 'EasyPaisa',
    amount: 5000,
    charges: 50,
    tid: '0123456789',
    customerName: customer.customerName,
    phone: customer.customerPhone,
    createdAt: now,
  }
  const tx = walletTxs.read({ collection: 'ep_tx', uid: 'sample01', updatedAt: now, data })
  return walletSlipReceipt(header, tx, { badgeImage: 'assets/banks/EP.png', bankNameFor: (code) => code })
}

import type { ReceiptData } from '#core/receipts/receipt.ts'
import { receiptShop } from '#core/receipts/saleReceipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { sampleCustomer } from '#shell/settings/sampleReceipt.ts'
import { walletSlipReceipt } from './walletSlipReceipt.ts'

/** The slip of a made-up transfer, for the receipt preview in the settings. */
export function sampleTransfer(shop: ShopController, now = Date.now()): ReceiptData {
  const tx = walletTxs.make(
    {
      type: 'sale',
      accountName: 'EasyPaisa',
      amount: 5000,
      charges: 50,
      tid: '0123456789',
      customerName: sampleCustomer.customerName,
      phone: sampleCustomer.customerPhone,
      createdAt: now,
    },
    'sample01',
  )
  return walletSlipReceipt(receiptShop(shop), tx, { badgeImage: 'assets/banks/EP.png', bankNameFor: (code) => code })
}

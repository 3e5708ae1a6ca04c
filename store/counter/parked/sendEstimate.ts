import { buildEstimateSlip } from '../../../core/receipts/saleReceipt.ts'
import type { Estimate } from '../../../core/sales/estimates/estimate.ts'
import type { ShopController } from '../../../core/shop/ShopController.ts'

/** Lets the user choose how a quotation goes to the customer. */
export async function sendEstimate(shop: ShopController, estimate: Estimate): Promise<void> {
  const { sendReceiptViaWhatsApp } = await import('../../../documents/share/sendReceiptViaWhatsApp.ts')
  await sendReceiptViaWhatsApp(shop, buildEstimateSlip(shop, estimate))
}

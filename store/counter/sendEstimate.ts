import type { Estimate } from '../../core/records/estimate.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'
import { buildEstimateSlip } from '../../core/shop/saleReceipt.ts'

/** Lets the user choose how a quotation goes to the customer. */
export async function sendEstimate(shop: ShopController, estimate: Estimate): Promise<void> {
  const { sendReceiptViaWhatsApp } = await import('../../documents/share/sendReceiptViaWhatsApp.ts')
  await sendReceiptViaWhatsApp(shop, buildEstimateSlip(shop, estimate))
}

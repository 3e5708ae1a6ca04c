import type { ReceiptBlock } from '../../core/receipts/receipt.ts'
import type { Sale, SaleItem } from '../../core/sales/sale.ts'
import type { ShopController } from '../../core/shop/ShopController.ts'

type RecordBlock = (shop: ShopController, sale: Sale, items: readonly SaleItem[]) => ReceiptBlock | undefined

/**
 * The mobile shop keeps a second copy of some bills, with what only the shop should see. Its edition sets `block` when
 * it loads; a bill for which it gives one is printed twice.
 */
export const shopCopy: { block?: RecordBlock } = {}

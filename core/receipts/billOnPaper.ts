import { buyerNow } from '../khata/customerNamed.ts'
import { billNow } from '../khata/openBills.ts'
import type { Sale } from '../sales/sale.ts'
import type { ShopController } from '../shop/ShopController.ts'

/** The bill as it stands now, with its customer's name of today. */
export const billOnPaper = (shop: ShopController, sale: Sale): Sale => ({
  ...billNow(shop, sale),
  ...buyerNow(shop, sale),
})

import { accountOperations } from './account/operations.ts'
import { closingOperations } from './closing/operations.ts'
import { documentOperations } from './database/documents/operations.ts'
import { defineData } from './database/operations.ts'
import { khataOperations } from './khata/operations.ts'
import { productOperations } from './products/operations.ts'
import { purchaseOperations } from './purchases/operations.ts'
import { rentalOperations } from './rentals/operations.ts'
import { saleOperations } from './sales/operations.ts'
import { shopOperations } from './shop/operations.ts'
import { syncOperations } from './sync/operations.ts'

/** What the database worker gets for every kind of shop. The page calls these operations as `shop.db`. */
export const coreData = defineData({
  name: '',
  operations: [
    accountOperations,
    closingOperations,
    documentOperations,
    khataOperations,
    productOperations,
    purchaseOperations,
    rentalOperations,
    saleOperations,
    shopOperations,
    syncOperations,
  ],
})

import { applyStockCount, bulkUpdatePrices, bulkUpdateProducts, importProducts } from './bulk/bulkWrites.ts'
import {
  addProduct,
  adjustStock,
  deleteProduct,
  generateBarcode,
  updateProduct,
  writeOffExpired,
} from './productWrites.ts'
import { saveProductEntry } from './saveProduct.ts'

export const productOperations = {
  writes: {
    applyStockCount,
    bulkUpdatePrices,
    bulkUpdateProducts,
    importProducts,
    addProduct,
    adjustStock,
    deleteProduct,
    updateProduct,
    writeOffExpired,
    saveProductEntry,
  },
  reads: { generateBarcode },
}

import { applyStockCount, bulkUpdatePrices, bulkUpdateProducts, importProducts } from './bulk/bulkWrites.ts'
import { adjustStock, deleteProduct, generateBarcode, updateProduct, writeOffExpired } from './productWrites.ts'
import { saveProductEntry } from './saveProduct.ts'

export const productOperations = {
  writes: {
    applyStockCount,
    bulkUpdatePrices,
    bulkUpdateProducts,
    importProducts,
    adjustStock,
    deleteProduct,
    updateProduct,
    writeOffExpired,
    saveProductEntry,
  },
  reads: { generateBarcode },
}

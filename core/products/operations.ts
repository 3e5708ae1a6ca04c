import { bulkUpdatePrices, bulkUpdateProducts, importProducts } from './bulk/bulkWrites.ts'
import { adjustStock, deleteProduct, generateBarcode, updateProduct, writeOffExpired } from './productWrites.ts'
import { saveProductEntry } from './saveProduct.ts'
import { applyStockCount } from './stock/stockCount.ts'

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

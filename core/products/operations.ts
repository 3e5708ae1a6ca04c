import { applyStockCount, bulkUpdatePrices, bulkUpdateProducts, importProducts } from './bulk/bulkWrites.ts'
import { saveProductExtras } from './packsAndExtras.ts'
import {
  addProduct,
  adjustStock,
  deleteProduct,
  generateBarcode,
  updateProduct,
  writeOffExpired,
} from './productWrites.ts'
import { saveProduct, saveProductEntry } from './saveProduct.ts'

export const productOperations = {
  writes: {
    applyStockCount,
    bulkUpdatePrices,
    bulkUpdateProducts,
    importProducts,
    saveProductExtras,
    addProduct,
    adjustStock,
    deleteProduct,
    updateProduct,
    writeOffExpired,
    saveProduct,
    saveProductEntry,
  },
  reads: { generateBarcode },
}

/*
 * Gathers the operations on khata, stock, sales, purchases, rentals, repairs and sync into one
 * object, so that a call can pick its function by name. The work stays in the imported functions;
 * the object adds no checks and no defaults of its own. Shorthand properties make each key the
 * same as the imported name, so renaming a function here also renames the operation for whoever
 * calls it. A function that is exported from its own file but not entered here cannot be reached
 * through this object. The order of the entries has no effect on what a call does.
 */
import { receiveInstallment } from '../editions/mobile/installments/installments.ts'
import { billRepairAdvance, deliverRepairJob, saveRepairJob } from '../editions/mobile/repairs/repairs.ts'
import { sellImeiUnits } from '../editions/mobile/sale/phoneSale.ts'
import { imeiTagsOf, saveImeiTags } from '../editions/mobile/stock/imeiTags.ts'
import {
  deleteImeiUnit,
  editImeiUnit,
  returnUnitToSupplier,
  stockImeiUnits,
} from '../editions/mobile/stock/phoneStock.ts'
import { createArticle, deleteArticle, editArticle, saveArticleStock } from '../store/garments/articles.ts'
import { claimShop, countOnlyHere, emptyShop, resetCursors, resetTargets } from './account/ownership.ts'
import { deleteExpense, saveExpense } from './closing/expense.ts'
import { deleteDoc, upsertDoc, writeDocs } from './database/documents/documents.ts'
import { setCustomerCreditLimit } from './khata/creditLimit.ts'
import { deleteCustomerPayment, receiveCustomerPayment } from './khata/customerPayments.ts'
import { addCustomer, deleteCustomer, recordCustomerPayment, updateCustomer } from './khata/customerWrites.ts'
import { deleteSupplierPayment, recordSupplierBill } from './khata/supplierPayments.ts'
import { addSupplier, deleteSupplier, updateSupplier } from './khata/supplierWrites.ts'
import { applyStockCount, bulkUpdatePrices, bulkUpdateProducts, importProducts } from './products/bulk/bulkWrites.ts'
import { saveProductExtras, saveProductPacks, updateProductExtrasForGroup } from './products/productDetails.ts'
import { addProduct, adjustStock, deleteProduct, generateBarcode, updateProduct } from './products/productWrites.ts'
import { saveProduct, saveProductEntry } from './products/saveProduct.ts'
import { deletePurchaseBill, savePurchaseBill } from './purchases/purchaseWrites.ts'
import { deleteRental, saveRental, updateRental } from './rentals/rentalBooking.ts'
import { checkout } from './sales/checkout/checkout.ts'
import { quickBill } from './sales/checkout/quickBill.ts'
import { saveEstimate } from './sales/estimates/estimate.ts'
import { changeHeldBills } from './sales/held/heldBill.ts'
import { completeExchange } from './sales/returns/exchange.ts'
import { returnBill } from './sales/returns/returnBill.ts'
import { addSale, returnSale } from './sales/saleWrites.ts'
import { topSellers } from './sales/topSellers.ts'
import { setPreferences } from './shop/Prefs.ts'
import { saveProfile } from './shop/shopProfile.ts'
import { applyPulled, endPull, pullCursors, showPulled, skipTo } from './sync/pull/syncPull.ts'
import { endSending, nextToSend, outboxFigures, readyOutbox } from './sync/push/syncPush.ts'
import { askForUpload, countData, nextUploadBatch } from './sync/push/syncUpload.ts'

/** What the page may ask of the shop's data. Each runs as one transaction; the page calls it by its name here. */
export const operations = {
  addCustomer,
  updateCustomer,
  deleteCustomer,
  recordCustomerPayment,
  addSupplier,
  updateSupplier,
  deleteSupplier,
  addProduct,
  updateProduct,
  deleteProduct,
  adjustStock,
  addSale,
  returnSale,
  saveExpense,
  deleteExpense,
  saveRental,
  updateRental,
  deleteRental,
  upsertDoc,
  writeDocs,
  deleteDoc,
  setPreferences,
  saveProfile,
  saveProductPacks,
  saveProductExtras,
  updateProductExtrasForGroup,
  savePurchaseBill,
  deletePurchaseBill,
  recordSupplierBill,
  deleteSupplierPayment,
  receiveCustomerPayment,
  deleteCustomerPayment,
  setCustomerCreditLimit,
  checkout,
  quickBill,
  returnBill,
  completeExchange,
  changeHeldBills,
  saveEstimate,
  saveProduct,
  saveProductEntry,
  generateBarcode,
  createArticle,
  saveArticleStock,
  editArticle,
  deleteArticle,
  stockImeiUnits,
  editImeiUnit,
  deleteImeiUnit,
  returnUnitToSupplier,
  sellImeiUnits,
  receiveInstallment,
  saveRepairJob,
  billRepairAdvance,
  deliverRepairJob,
  applyStockCount,
  bulkUpdatePrices,
  bulkUpdateProducts,
  importProducts,
  topSellers,
  imeiTagsOf,
  saveImeiTags,
  outboxFigures,
  readyOutbox,
  nextToSend,
  endSending,
  askForUpload,
  countData,
  countOnlyHere,
  nextUploadBatch,
  pullCursors,
  applyPulled,
  endPull,
  skipTo,
  showPulled,
  claimShop,
  emptyShop,
  resetCursors,
  resetTargets,
}

/**
 * Follows the object through `typeof`, so a new entry, a changed parameter or another return type
 * shows up here without a second list to keep in step. It is a type only and leaves nothing at run
 * time; code that has to look a name up needs `operations` itself. `keyof ShopOperations` gives
 * the allowed names as a union, and `Parameters<ShopOperations['checkout']>` the arguments that
 * `checkout` declares in its own file. Taking an entry out therefore turns callers typed by it
 * into compile errors instead of unknown names at run time.
 */
export type ShopOperations = typeof operations

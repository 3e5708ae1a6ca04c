/*
 * Brings reads and writes of the shop's data under one object, keyed by function name. Functions
 * such as `saveEstimate`, `setPreferences` and `topSellers` take a `Tx` as their first parameter
 * and neither open nor close it, so whoever looks up an entry has to put the transaction before
 * the caller's own arguments. The statements of one call then share it: `saveEstimate` reads the
 * highest number and stores the next through the same `tx`, and `changeHeldBills` reads the held
 * carts and writes the changed list back in the same way.
 */
import { addCustomer, deleteCustomer, recordCustomerPayment, updateCustomer } from '../database/customers.ts'
import { deleteDoc, upsertDoc, writeDocs } from '../database/documents.ts'
import { deleteExpense, saveExpense } from '../database/expenses.ts'
import { generateBarcode } from '../database/generateBarcode.ts'
import { addProduct, adjustStock, deleteProduct, updateProduct } from '../database/products.ts'
import { deleteRental, saveRental, updateRental } from '../database/rentals.ts'
import { addSale, returnSale } from '../database/sales.ts'
import { addSupplier, deleteSupplier, updateSupplier } from '../database/suppliers.ts'
import { createArticle, deleteArticle, editArticle, saveArticleStock } from './articles.ts'
import { applyStockCount, bulkUpdatePrices, bulkUpdateProducts, importProducts } from './bulkProducts.ts'
import { checkout } from './checkout.ts'
import { setCustomerCreditLimit } from './creditLimits.ts'
import { deleteCustomerPayment, receiveCustomerPayment } from './customerPayments.ts'
import { saveEstimate } from './estimates.ts'
import { completeExchange } from './exchange.ts'
import { changeHeldBills } from './heldBills.ts'
import { imeiTagsOf, saveImeiTags } from './imeiTags.ts'
import { receiveInstallment } from './installments.ts'
import { claimShop, countOnlyHere, emptyShop, forgetMarks, forgetTargets } from './ownership.ts'
import { sellImeiUnits } from './phoneSale.ts'
import { deleteImeiUnit, editImeiUnit, returnUnitToSupplier, stockImeiUnits } from './phoneStock.ts'
import { setPreferences } from './preferences.ts'
import { saveProductExtras, saveProductPacks, updateProductExtrasForGroup } from './productDetails.ts'
import { saveProfile } from './profile.ts'
import { deletePurchaseBill, savePurchaseBill } from './purchaseBills.ts'
import { quickBill } from './quickBill.ts'
import { billRepairAdvance, deliverRepairJob, saveRepairJob } from './repairs.ts'
import { returnBill } from './returnBill.ts'
import { saveProduct } from './saveProduct.ts'
import { saveProductEntry } from './saveProductEntry.ts'
import { deleteSupplierPayment, recordSupplierBill } from './supplierPayments.ts'
import { applyPulled, endPull, pullMarks, showPulled, skipTo } from './syncPull.ts'
import { endSending, nextToSend, outboxFigures, readyOutbox } from './syncPush.ts'
import { askForUpload, countData, nextUploadBatch } from './syncUpload.ts'
import { topSellers } from './topSellers.ts'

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
  pullMarks,
  applyPulled,
  endPull,
  skipTo,
  showPulled,
  claimShop,
  emptyShop,
  forgetMarks,
  forgetTargets,
}

/**
 * Keeps the signatures whole, with the transaction still in first place: `saveEstimate` is typed
 * here as taking a `Tx` and then an `EstimateInput`. A caller that holds no `Tx` needs a type
 * mapped from this one with that parameter taken off. Return types come along as well, so the
 * `undefined` that `changeHeldBills` gives for an unknown bill has to be handled by callers typed
 * by it, and optional parameters stay optional, like the `stockChange` of `saveProduct`. Changing
 * a function's signature changes this type at once.
 */
export type ShopOperations = typeof operations

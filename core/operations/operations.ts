import { addCustomer, deleteCustomer, recordCustomerPayment, updateCustomer } from '../database/customers.ts'
import { deleteDoc, upsertDoc, writeDocs } from '../database/documents.ts'
import { deleteExpense, saveExpense } from '../database/expenses.ts'
import { addProduct, adjustStock, deleteProduct, updateProduct } from '../database/products.ts'
import { deleteRental, saveRental, updateRental } from '../database/rentals.ts'
import { addSale, returnSale } from '../database/sales.ts'
import { addSupplier, deleteSupplier, updateSupplier } from '../database/suppliers.ts'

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
}

export type ShopOperations = typeof operations

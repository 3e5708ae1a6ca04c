import type { Tx } from '#core/database/Tx.ts'
import type { BooksKind, TradeKind } from './BooksKind.ts'
import { saveBill, setBillCancelled } from './bills/billWrites.ts'
import { addDelivery, changeDelivery, clearDeliveries } from './deliveries/deliveryWrites.ts'
import { addItem, addItems, changeItem, deleteItem } from './items/itemWrites.ts'
import {
  addCustomer,
  addCustomerSite,
  addPayment,
  addSupplier,
  changeCustomer,
  changeSupplier,
  deleteCustomer,
  deletePayment,
  deleteSupplier,
} from './parties/partyWrites.ts'
import { addPurchase, changePurchase, deletePurchase } from './purchases/purchaseWrites.ts'
import { addQuotation, changeQuotation, deleteQuotation } from './quotations/quotationWrites.ts'
import { addReturn, deleteReturn } from './returns/returnWrites.ts'
import { countStock, shiftStock } from './stock/stockWrites.ts'

// The template's operations take the kind after the transaction. A kind's `data.ts` binds them to itself.

/** What every kind on the template can store. */
export const booksOperations = (kind: BooksKind) => ({
  writes: boundTo(kind, {
    addCustomer,
    changeCustomer,
    deleteCustomer,
    addSupplier,
    changeSupplier,
    deleteSupplier,
    addPayment,
    deletePayment,
    setBillCancelled,
    deletePurchase,
    deleteReturn,
  }),
})

/** What auto parts and hardware can store besides. */
export const tradeOperations = (kind: TradeKind) => ({
  writes: boundTo(kind, {
    addItem,
    addItems,
    changeItem,
    deleteItem,
    addCustomerSite,
    saveBill,
    addQuotation,
    changeQuotation,
    deleteQuotation,
    addPurchase,
    changePurchase,
    addReturn,
    shiftStock,
    countStock,
    addDelivery,
    changeDelivery,
    clearDeliveries,
  }),
})

type Bound<O> = {
  [Name in keyof O]: O[Name] extends (tx: Tx, kind: never, ...args: infer A) => infer R
    ? (tx: Tx, ...args: A) => R
    : never
}

function boundTo<K, O extends Record<string, (tx: Tx, kind: K, ...args: never[]) => unknown>>(kind: K, operations: O) {
  const bound = Object.entries(operations).map(([name, run]) => [
    name,
    (tx: Tx, ...args: never[]) => run(tx, kind, ...args),
  ])
  return Object.fromEntries(bound) as Bound<O>
}

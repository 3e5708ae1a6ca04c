import { setCustomerCreditLimit } from './creditLimit.ts'
import { deleteCustomerPayment, receiveCustomerPayment } from './customerPayments.ts'
import { addCustomer, deleteCustomer, updateCustomer } from './customerWrites.ts'
import { deleteSupplierPayment, recordSupplierBill } from './supplierPayments.ts'
import { addSupplier, deleteSupplier, updateSupplier } from './supplierWrites.ts'

export const khataOperations = {
  writes: {
    setCustomerCreditLimit,
    deleteCustomerPayment,
    receiveCustomerPayment,
    addCustomer,
    deleteCustomer,
    updateCustomer,
    deleteSupplierPayment,
    recordSupplierBill,
    addSupplier,
    deleteSupplier,
    updateSupplier,
  },
}

import { buildCustomerKhata } from '../records/customerKhata.ts'
import { installmentPlans } from '../records/installmentPlan.ts'
import type { KhataLedger } from '../records/khata.ts'
import type { Customer, Supplier } from '../records/party.ts'
import { customerPayments, supplierPayments } from '../records/partyPayment.ts'
import { purchaseBills } from '../records/purchaseBill.ts'
import { walkInCustomer } from '../records/sale.ts'
import { buildSupplierKhata } from '../records/supplierKhata.ts'
import type { ShopController } from './ShopController.ts'

export function customerKhata(shop: ShopController, customer: Customer): KhataLedger {
  const own = customer.uid ? shop.sales.where('customerUid', customer.uid) : []
  // Bills from before the customer was added carry only the name.
  const byName = shop.sales.where('customerUid', '').filter((sale) => sale.customerName !== walkInCustomer)
  const { docs } = shop
  return buildCustomerKhata(customer, docs.of(customerPayments), docs.of(installmentPlans), [...own, ...byName])
}

export const supplierKhata = (shop: ShopController, supplier: Supplier): KhataLedger =>
  buildSupplierKhata(supplier, shop.docs.of(purchaseBills), shop.docs.of(supplierPayments))

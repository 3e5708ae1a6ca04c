import { buildCustomerKhata } from '../records/customerKhata.ts'
import { installmentPlans } from '../records/installmentPlan.ts'
import type { KhataLedger } from '../records/khata.ts'
import type { Customer, Supplier } from '../records/party.ts'
import { customerPayments, supplierPayments } from '../records/partyPayment.ts'
import { purchaseBills } from '../records/purchaseBill.ts'
import { type Sale, walkInCustomer } from '../records/sale.ts'
import { sameName } from '../records/sameName.ts'
import { buildSupplierKhata } from '../records/supplierKhata.ts'
import type { ShopController } from './ShopController.ts'

/** A customer's bills, newest first. */
export function customerBills(shop: ShopController, { uid, name }: Customer): readonly Sale[] {
  const own = uid ? shop.sales.where('customerUid', uid) : []
  // Bills from before the customer was added carry only the name.
  const byName = shop.sales
    .where('customerUid', '')
    .filter(({ customerName }) => customerName !== walkInCustomer && sameName(customerName, name))
  return byName.length === 0 ? own : [...own, ...byName].sort((a, b) => b.timestamp - a.timestamp)
}

export const customerKhata = (shop: ShopController, customer: Customer): KhataLedger =>
  buildCustomerKhata(
    customer,
    shop.docs.of(customerPayments),
    shop.docs.of(installmentPlans),
    customerBills(shop, customer),
  )

export const supplierKhata = (shop: ShopController, supplier: Supplier): KhataLedger =>
  buildSupplierKhata(supplier, shop.docs.of(purchaseBills), shop.docs.of(supplierPayments))

import { memoize } from '../database/memoize.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { sameName } from '../formats/texts.ts'
import { purchaseBills } from '../purchases/purchaseBill.ts'
import { moneyText } from '../receipts/receipt.ts'
import { type Sale, walkInCustomer } from '../sales/sale.ts'
import type { ListView } from '../shop/lists/RecordList.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { settingsOf } from '../shop/shopOptions.ts'
import { buildCustomerKhata } from './customerKhata.ts'
import { installmentPlans } from './installmentPlan.ts'
import type { KhataLedger } from './khata.ts'
import type { Customer, Supplier } from './party.ts'
import { customerPayments, supplierPayments } from './partyPayment.ts'
import { buildSupplierKhata } from './supplierKhata.ts'

/** A customer's bills, newest first. */
export function customerBills(shop: ShopController, { uid, name }: Customer): readonly Sale[] {
  const own = uid ? shop.sales.where('customerUid', uid) : []
  // Bills from before the customer was added carry only the name.
  const byName = shop.sales
    .where('customerUid', '')
    .filter(({ customerName }) => customerName !== walkInCustomer && sameName(customerName, name))
  return byName.length === 0 ? own : [...own, ...byName].sort((a, b) => b.timestamp - a.timestamp)
}

export function customerKhata(shop: ShopController, customer: Customer): KhataLedger {
  shop.needHistory()
  return buildCustomerKhata(
    customer,
    shop.docs.of(customerPayments).rows,
    shop.docs.of(installmentPlans).rows,
    customerBills(shop, customer),
  )
}

export function supplierKhata(shop: ShopController, supplier: Supplier): KhataLedger {
  shop.needHistory()
  return buildSupplierKhata(supplier, shop.docs.of(purchaseBills).rows, shop.docs.of(supplierPayments).rows)
}

interface Receivable {
  total: number
  /** who owes something */
  customers: number
}

const added = memoize((customers: ListView<Customer>): Receivable => {
  const owing = customers.rows.filter((customer) => customer.balanceToGet > 0)
  return {
    total: roundMoney(sumOf(owing, ({ balanceToGet }) => balanceToGet)),
    customers: owing.length,
  }
})

/** What the customers owe the shop. Money paid in advance by one does not lessen what another owes. */
export const totalReceivable = (shop: ShopController): Receivable => added(shop.customers)

/** What the shop owes its suppliers; an advance paid to one does not lessen it. */
export const totalPayable = (shop: ShopController): number =>
  roundMoney(sumOf(shop.suppliers.rows, ({ balanceToGive }) => Math.max(0, balanceToGive)))

/** The shop's message to a customer who owes, with his name and what he owes. */
export const udhaarReminder = (shop: ShopController, { name, balanceToGet }: Customer): string =>
  settingsOf(shop)
    .reminderText.replaceAll('{name}', () => name)
    .replaceAll('{amount}', () => moneyText(shop.prefs.currencySymbol, balanceToGet, { exact: true }))
    .replaceAll('{shop}', () => shop.prefs.businessName.trim() || 'Tallivo')

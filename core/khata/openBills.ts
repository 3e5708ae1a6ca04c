import { memoize } from '../database/memoize.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { isPositive, isSettled } from '../formats/tolerances.ts'
import { type PurchaseBill, purchaseBills, purchaseDue } from '../purchases/purchaseBill.ts'
import type { Sale } from '../sales/sale.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { buildCustomerKhata } from './customerKhata.ts'
import { customerNamed } from './customerNamed.ts'
import { type InstallmentPlan, installmentPlans } from './installmentPlan.ts'
import { type Customer, customers } from './party.ts'
import { type CustomerPayment, customerPayments } from './partyPayment.ts'

interface PaidRecords {
  payments: readonly CustomerPayment[]
  plans: readonly InstallmentPlan[]
  bills: readonly Sale[]
}

interface OpenBills<Bill> {
  balance: number
  /** by the uid of the bill, the newest first */
  bills: Map<string, { bill: Bill; left: number }>
  /** what is owed from before all bills */
  older: number
}

/** By a list of bills, which stays the same array until one of them changes. */
const known = new WeakMap<object, OpenBills<never>>()

/**
 * What is still open of a party's bills, given the newest first. Money settles the oldest debt first, whenever it came, so
 * what somebody owes now are his newest bills; who owes nothing has paid them all.
 */
export function openBills<Bill extends { uid: string }>(
  balance: number,
  bills: readonly Bill[],
  unpaidOf: (bill: Bill) => number,
): OpenBills<Bill> {
  const last = known.get(bills) as OpenBills<Bill> | undefined
  if (last?.balance === balance) return last
  const open: OpenBills<Bill> = { balance, bills: new Map(), older: Math.max(balance, 0) }
  for (const bill of bills) {
    if (isSettled(open.older)) break
    const left = Math.min(unpaidOf(bill), open.older)
    if (left > 0) open.bills.set(bill.uid, { bill, left })
    open.older = roundMoney(open.older - left)
  }
  known.set(bills, open as OpenBills<never>)
  return open
}

/** What a customer has left from an advance: it pays for his next bill. */
export const advanceOf = (customer: Pick<Customer, 'balanceToGet'> | undefined): number =>
  Math.max(-(customer?.balanceToGet ?? 0), 0)

export const unpaidOf = ({ isReturned, balanceDue }: Sale): number => (isReturned ? 0 : balanceDue)

/** A customer who was deleted since, as what he bought and paid had left him: his balance went with him. */
export function formerCustomer(
  { customerUid: uid, customerName: name }: Sale,
  { payments, plans, bills }: PaidRecords,
): Customer {
  const gone = { ...customers.make({}), uid, name }
  const rows = buildCustomerKhata(gone, payments, plans, bills).filter(({ kind }) => kind !== 'open')
  return { ...gone, balanceToGet: roundMoney(sumOf(rows, ({ debit, credit }) => debit - credit)) }
}

const formerOnPage = (shop: ShopController, sale: Sale, bills: readonly Sale[]) =>
  formerCustomer(sale, {
    payments: shop.docs.of(customerPayments).rows,
    plans: shop.docs.of(installmentPlans).rows,
    bills,
  })

/** In whose khata a bill stands, also when he was deleted since. */
export function buyerOf(shop: ShopController, sale: Sale): Customer | undefined {
  const { customerUid } = sale
  if (!customerUid) return undefined
  return shop.customers.byUid(customerUid) ?? formerOnPage(shop, sale, shop.sales.where('customerUid', customerUid))
}

/** The bill as it stands now: what its customer has paid since, or in advance, is paid. Nobody owes a returned one. */
export function billNow(shop: ShopController, sale: Sale): Sale {
  if (!isPositive(sale.balanceDue)) return sale
  if (sale.isReturned) return { ...sale, balanceDue: 0 }
  const { customerUid, customerName } = sale
  const customer = customerUid ? shop.customers.byUid(customerUid) : customerNamed(shop, customerName)
  // Until all bills are read, and on a bill from before it knew its customer, only his balance is sure.
  const bills = customerUid && shop.sales.loaded ? shop.sales.where('customerUid', customerUid) : [sale]
  const balance = (customer ?? formerOnPage(shop, sale, bills)).balanceToGet
  const balanceDue = openBills(balance, bills, unpaidOf).bills.get(sale.uid)?.left ?? 0
  return { ...sale, balanceDue, amountPaid: roundMoney(sale.amountPaid + sale.balanceDue - balanceDue) }
}

/** Those that are owed, and those that left the supplier owing, such as returned goods. */
const bySide = memoize((bills: readonly PurchaseBill[]) =>
  Map.groupBy(bills.toReversed(), (bill) => Math.sign(purchaseDue(bill))),
)

/**
 * What a supplier is still owed of his bill: what he got since, or had in advance, has paid it. Below 0 what he still owes
 * of it.
 */
export function purchaseOpen(shop: ShopController, bill: PurchaseBill): number {
  const { uid, supplierUid } = bill
  const due = purchaseDue(bill)
  if (!supplierUid) return due
  const side = Math.sign(due)
  const balance = side * (shop.suppliers.byUid(supplierUid)?.balanceToGive ?? 0)
  const bills = bySide(shop.docs.of(purchaseBills).where('supplierUid', supplierUid)).get(side) ?? []
  return side * (openBills(balance, bills, (one) => Math.abs(purchaseDue(one))).bills.get(uid)?.left ?? 0)
}

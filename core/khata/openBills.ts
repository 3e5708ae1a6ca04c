import { memoize } from '../database/memoize.ts'
import { roundMoney } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { isPositive, isSettled } from '../formats/tolerances.ts'
import { type PurchaseBill, purchaseBills, purchaseDue } from '../purchases/purchaseBill.ts'
import { goodsSoldAt } from '../sales/returns/goodsSoldAt.ts'
import type { Sale } from '../sales/sale.ts'
import type { ShopController } from '../shop/ShopController.ts'
import { type Customer, customers } from './party.ts'
import { type PlanStates, planStates } from './planFigures.ts'

interface OpenBills<Bill> {
  balance: number
  plans?: PlanStates
  /** by the uid of the bill, the newest first */
  bills: Map<string, { bill: Bill; left: number }>
  /** what is owed from before all bills */
  older: number
}

/** By a list of bills, which stays the same array until one of them changes. */
const known = new WeakMap<object, OpenBills<never>>()

/** An exchange puts another bill in the place of a plan's own. */
const byBill = memoize((plans: PlanStates) => new Map([...plans.values()].map((state) => [state.plan.saleUid, state])))

/**
 * What is still open of a party's bills, given the newest first. Money settles the oldest debt first, whenever it came, so
 * what somebody owes now are his newest bills; who owes nothing has paid them all. Only a bill on an installment plan has what
 * was paid on that.
 */
export function openBills<Bill extends { uid: string }>(
  balance: number,
  bills: readonly Bill[],
  unpaidOf: (bill: Bill) => number,
  plans?: PlanStates,
): OpenBills<Bill> {
  const last = known.get(bills) as OpenBills<Bill> | undefined
  if (last?.balance === balance && last.plans === plans) return last
  const open: OpenBills<Bill> = { balance, plans, bills: new Map(), older: Math.max(balance, 0) }
  const owe = (bill: Bill, unpaid: number) => {
    const left = Math.min(unpaid, open.older)
    if (left > 0) open.bills.set(bill.uid, { bill, left })
    open.older = roundMoney(open.older - left)
  }
  const planOf = ({ uid }: Bill) => plans && byBill(plans).get(uid)
  if (plans?.size) for (const bill of bills) owe(bill, planOf(bill)?.remaining ?? 0)
  for (const bill of bills) {
    if (isSettled(open.older)) break
    if (!planOf(bill)) owe(bill, unpaidOf(bill))
  }
  known.set(bills, open as OpenBills<never>)
  return open
}

/** What a customer has left from an advance: it pays for his next bill. */
export const advanceOf = (customer: Pick<Customer, 'balanceToGet'> | undefined): number =>
  Math.max(-(customer?.balanceToGet ?? 0), 0)

export const unpaidOf = ({ isReturned, balanceDue }: Sale): number => (isReturned ? 0 : balanceDue)

/** In whose khata a bill stands. Only who owes nothing can be deleted. */
export const buyerOf = (shop: ShopController, { customerUid: uid, customerName: name }: Sale): Customer | undefined =>
  uid ? (shop.customers.byUid(uid) ?? customers.make({ uid, name })) : undefined

/** The bill as it stands now: what its customer has paid since, or in advance, is paid. Nobody owes a returned one. */
export function billNow(shop: ShopController, sale: Sale): Sale {
  if (!isPositive(sale.balanceDue)) return sale
  if (sale.isReturned) return { ...sale, balanceDue: 0 }
  const customer = buyerOf(shop, sale)
  if (!customer) return sale
  const balanceDue = openBillsOf(shop, customer, sale).get(sale.uid)?.left ?? 0
  return { ...sale, balanceDue, amountPaid: roundMoney(sale.amountPaid + sale.balanceDue - balanceDue) }
}

/** What the customer of a bill still owes from before it, also where an exchange has put that on another bill since. */
export function owedBefore(shop: ShopController, sale: Sale): number {
  const customer = buyerOf(shop, sale)
  if (!customer) return 0
  const open = [...openBillsOf(shop, customer, sale).values()]
  const bills = shop.sales.where('customerUid', customer.uid)
  const since = open.filter(({ bill }) => bill.uid === sale.uid || goodsSoldAt(shop, bill, bills) > sale.timestamp)
  return roundMoney(customer.balanceToGet - sumOf(since, ({ left }) => left))
}

/** Until all bills are read, only the customer's balance is sure. */
const openBillsOf = (shop: ShopController, { uid, balanceToGet }: Customer, sale: Sale) =>
  openBills(balanceToGet, shop.sales.loaded ? shop.sales.where('customerUid', uid) : [sale], unpaidOf, planStates(shop))
    .bills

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

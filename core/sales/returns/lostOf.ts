import { sumOf } from '../../formats/sumOf.ts'
import { buildCustomerKhata } from '../../khata/customerKhata.ts'
import { type InstallmentPlan, installmentPlans } from '../../khata/installmentPlan.ts'
import { buyerOf, openBills } from '../../khata/openBills.ts'
import type { Customer } from '../../khata/party.ts'
import { type CustomerPayment, customerPayments } from '../../khata/partyPayment.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import type { Sale } from '../sale.ts'
import { exchangesOf, saleExtras, saleExtrasUid } from '../saleExtras.ts'

/** What a customer has bought and paid. */
interface KhataRecords {
  customer: Customer
  bills: readonly Sale[]
  payments: readonly CustomerPayment[]
  plans: readonly InstallmentPlan[]
  /** the number of the bill from which an exchange has put goods on this one */
  exFromOf(bill: Sale): string | undefined
}

/** The bill, and before it those from which its goods came. */
function withEarlier(bill: Sale, records: Pick<KhataRecords, 'bills' | 'exFromOf'>): Sale[] {
  const from = records.exFromOf(bill)
  const earlier = from ? records.bills.find(({ billNumber }) => billNumber === from) : undefined
  return earlier && earlier.timestamp < bill.timestamp ? [bill, ...withEarlier(earlier, records)] : [bill]
}

/** The bills with the newest goods first: what a customer keeps of a bill was sold when that one was. */
export function byGoods(records: KhataRecords): Sale[] {
  const soldAt = new Map(records.bills.map((bill) => [bill, withEarlier(bill, records).at(-1)!.timestamp]))
  return records.bills.toSorted((a, b) => soldAt.get(b)! - soldAt.get(a)!)
}

/** What of some bills is open while so much is owed for all. */
export const openOf = (owed: number, bills: readonly Sale[], own: readonly Sale[]): number => {
  const open = openBills(owed, bills, ({ balanceDue }) => balanceDue).bills
  return sumOf(own, ({ uid }) => open.get(uid)?.left ?? 0)
}

/** What the shop has given up of a bill and not yet taken back: a loss settles what was open then, as a payment does. */
export function lostOf(bill: Sale, records: KhataRecords): number {
  const { customer, payments } = records
  if (!payments.some(({ method, customerUid }) => method === 'loss' && customerUid === customer.uid)) return 0
  const own = withEarlier(bill, records)
  const bills = byGoods(records)
  return sumOf(buildCustomerKhata(customer, payments, records.plans, bills), ({ at, balance, customerPayment }) => {
    if (customerPayment?.method !== 'loss') return 0
    const { uid, amount } = customerPayment
    if (amount < 0) return own.some((one) => uid === customerPayments.keyOf(one.uid)) ? amount : 0
    const then = bills.filter((one) => one.timestamp <= at && !(one.isReturned && one.returnedAt <= at))
    return openOf(balance + amount, then, own) - openOf(balance, then, own)
  })
}

/** The same on the page. */
export function lostOn(shop: ShopController, sale: Sale): number {
  const customer = buyerOf(shop, sale)
  if (!customer) return 0
  return lostOf(sale, {
    customer,
    bills: shop.sales.where('customerUid', customer.uid),
    payments: shop.docs.of(customerPayments).rows,
    plans: shop.docs.of(installmentPlans).rows,
    exFromOf: exFromOn(shop),
  })
}

const exFromOn =
  (shop: ShopController): KhataRecords['exFromOf'] =>
  ({ uid }) =>
    exchangesOf(shop.docs.get(saleExtras, saleExtrasUid(uid)))[0]?.exFrom

/** When the oldest goods on one of the customer's `bills` were sold. */
export const goodsSoldAt = (shop: ShopController, bill: Sale, bills: readonly Sale[]): number =>
  withEarlier(bill, { bills, exFromOf: exFromOn(shop) }).at(-1)!.timestamp

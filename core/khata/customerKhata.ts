import { dotted, sameName } from '../formats/texts.ts'
import { isPositive } from '../formats/tolerances.ts'
import type { Sale } from '../sales/sale.ts'
import type { InstallmentPlan } from './installmentPlan.ts'
import { finalizeKhata, type KhataLedger, type KhataRow, paymentSides } from './khata.ts'
import { belongsTo, type Customer } from './party.ts'
import { type CustomerPayment, wayText } from './partyPayment.ts'

export function buildCustomerKhata(
  customer: Customer,
  payments: readonly CustomerPayment[],
  plans: readonly InstallmentPlan[],
  sales: readonly Sale[],
): KhataLedger {
  const isTheirs = belongsTo(customer)
  const bills = sales.filter(isTheirs)
  // A plan keeps the name that its customer had then; its bill knows the customer.
  const billUids = new Set(bills.map((sale) => sale.uid))
  const isTheirPlan = ({ saleUid, customerName }: InstallmentPlan) =>
    saleUid ? billUids.has(saleUid) : sameName(customerName, customer.name)
  // an exchange makes its bill in the moment in which it ends the old one
  const newBills = new Map(bills.map((sale) => [sale.timestamp, sale]))
  const rows = [
    ...bills.flatMap((sale) => saleRows(sale, newBills.get(sale.returnedAt))),
    ...payments.filter(isTheirs).map(paymentRow),
    ...plans.filter(isTheirPlan).flatMap(installmentRows),
  ]
  return finalizeKhata(rows, customer.balanceToGet, customer.createdAt)
}

/** A returned bill has a second row that takes off what the first put on. Once exchanged, what was paid counts on the new bill. */
function saleRows(sale: Sale, newBill?: Sale): KhataRow[] {
  const title = `Bill #${sale.billNumber}`
  const paid = Math.min(sale.amountPaid, sale.grandTotal)
  const hasPaid = isPositive(sale.amountPaid)
  const udhaar = hasPaid ? 'Kuch diye, baqi udhaar' : 'Udhaar'
  const detail = isPositive(sale.balanceDue) ? udhaar : 'Cash / poora diya'
  const bill: KhataRow = { at: sale.timestamp, kind: 'bill', title, detail, debit: sale.grandTotal, credit: paid, sale }
  if (!sale.isReturned || !sale.returnedAt) return [bill]
  const isPartBack = newBill && isPositive(paid - newBill.amountPaid)
  const onNewBill = isPartBack ? 'kuch paise wapas, baqi naye bill mein' : 'diye hue paise naye bill mein'
  const back: KhataRow = {
    at: sale.returnedAt,
    kind: 'ret',
    title: `${title} wapas`,
    detail: hasPaid ? `Return (${newBill ? onNewBill : 'cash wapas diya'})` : 'Return',
    debit: paid,
    credit: sale.grandTotal,
    sale,
  }
  return [bill, back]
}

function paymentRow(payment: CustomerPayment): KhataRow {
  const { at, amount, note } = payment
  const isBack = amount < 0
  return {
    at,
    kind: 'pay',
    title: isBack ? 'Paise wapas diye' : 'Wasooli (payment mili)',
    detail: dotted(wayText(payment), note) || (isBack ? 'Advance wapas' : 'Udhaar wasooli'),
    ...paymentSides(amount),
    customerPayment: payment,
  }
}

const installmentRows = (plan: InstallmentPlan): KhataRow[] =>
  plan.payments.map((payment) => ({
    at: payment.at,
    kind: 'qist',
    title: 'Qist mili',
    detail: plan.item + (payment.note && ` • ${payment.note}`),
    ...paymentSides(payment.amount),
    plan,
  }))

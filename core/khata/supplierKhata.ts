import { formatDate } from '../formats/dates.ts'
import { amountText } from '../formats/numberText.ts'
import { dotted } from '../formats/texts.ts'
import { isPositive } from '../formats/tolerances.ts'
import { type PurchaseBill, type PurchaseKind, purchaseDue } from '../purchases/purchaseBill.ts'
import { moneyText } from '../receipts/receipt.ts'
import { finalizeKhata, type KhataLedger, type KhataRow, paymentSides } from './khata.ts'
import type { Supplier } from './party.ts'
import { type SupplierPayment, wayText } from './partyPayment.ts'

const titles: Record<Exclude<PurchaseKind, 'return'>, string> = {
  bill: 'Purchase bill',
  amount: 'Bill (sirf raqam)',
  imei: 'Mobile khareed',
  svc: 'Service kharcha',
}

export function buildSupplierKhata(
  supplier: Supplier,
  purchases: readonly PurchaseBill[],
  payments: readonly SupplierPayment[],
): KhataLedger {
  const isTheirs = ({ supplierUid, supplierName }: { supplierUid: string; supplierName: string }) =>
    supplierUid ? supplierUid === supplier.uid : supplierName !== '' && supplierName === supplier.name
  const rows = [
    ...purchases.filter(isTheirs).map((bill) => (bill.kind === 'return' ? returnRow(bill) : purchaseRow(bill))),
    ...payments.filter(isTheirs).map(paymentRow),
  ]
  return finalizeKhata(rows, supplier.balanceToGive, supplier.createdAt)
}

const numbered = (title: string, bill: PurchaseBill) => title + (bill.ref && ` #${bill.ref}`)
const firstNames = (bill: PurchaseBill) =>
  bill.lines
    .slice(0, 3)
    .map((line) => line.n)
    .join(', ')

function returnRow(bill: PurchaseBill): KhataRow {
  const cash = isPositive(-bill.paid) ? ` • cash wapas mila ${amountText(-bill.paid)}` : ''
  return {
    at: bill.at,
    kind: 'pret',
    title: numbered('Maal wapas', bill),
    detail: (firstNames(bill) || bill.note || 'Wapsi') + cash,
    ...paymentSides(-purchaseDue(bill)),
    purchase: bill,
  }
}

function purchaseRow(bill: PurchaseBill): KhataRow {
  const more = bill.lines.length > 3 ? ` +${bill.lines.length - 3}` : ''
  return {
    at: bill.at,
    kind: 'pbill',
    title: numbered(titles[bill.kind as keyof typeof titles], bill),
    detail: bill.lines.length > 0 ? firstNames(bill) + more : bill.note,
    debit: bill.total,
    credit: bill.paid,
    purchase: bill,
  }
}

const paymentRow = (payment: SupplierPayment): KhataRow => ({
  at: payment.at,
  kind: 'spay',
  title: payment.amount < 0 ? 'Paise wapas mile' : 'Payment di',
  detail: dotted(wayText(payment), payment.note),
  ...paymentSides(payment.amount),
  supplierPayment: payment,
})

/** A supplier's khata as a chat message: the newest rows and what is left to pay. */
export function supplierKhataText(
  { shopName, currency }: { shopName: string; currency: string },
  supplier: Supplier,
  newestFirst: readonly KhataRow[],
): string {
  const money = (amount: number) => moneyText(currency, amount, { exact: true })
  const balance = supplier.balanceToGive
  const lines = newestFirst
    .filter((row) => row.purchase || row.supplierPayment)
    .slice(0, 12)
    .map(
      (row) =>
        `${formatDate(row.at, 'dd/MM/yyyy')}  ${row.purchase ? purchaseText(row.purchase, money) : paymentText(row, money)}\n`,
    )
  return `${shopName}\n${supplier.name} ka hisaab\n\n${lines.join('')}\n${balance < 0 ? 'Advance' : 'Baqi'}: ${money(Math.abs(balance))}\n`
}

type MoneyText = (amount: number) => string

const paymentText = ({ debit, credit }: KhataRow, money: MoneyText) =>
  debit > 0 ? `Paise wapas  ${money(debit)}` : `Payment  ${money(credit)}`

function purchaseText(bill: PurchaseBill, money: MoneyText): string {
  if (bill.kind === 'return') {
    const cash = bill.paid < 0 ? ` (cash wapas ${money(-bill.paid)})` : ''
    return `${numbered('Maal wapas', bill)}  -${money(-bill.total)}${cash}`
  }
  const paid = bill.paid > 0 ? ` (diye ${money(bill.paid)})` : ''
  return `${numbered('Bill', bill)}  ${money(bill.total)}${paid}`
}

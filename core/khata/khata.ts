import { roundMoney } from '../formats/rounding.ts'
import { showsAsZero } from '../formats/tolerances.ts'
import type { PurchaseBill } from '../purchases/purchaseBill.ts'
import type { Sale } from '../sales/sale.ts'
import type { InstallmentPlan } from './installmentPlan.ts'
import type { CustomerPayment, SupplierPayment } from './partyPayment.ts'

/** What a row of a khata stands for; the first ones are a customer's, those from `pbill` on a supplier's. */
export type KhataKind = 'open' | 'bill' | 'ret' | 'pay' | 'qist' | 'pbill' | 'pret' | 'spay'

export interface KhataRow {
  at: number
  kind: KhataKind
  title: string
  detail: string
  /** raises the balance: a customer's bill, a purchase from a supplier */
  debit: number
  /** lowers it: money received or paid, goods that came back */
  credit: number
  /** the record behind the row */
  sale?: Sale
  customerPayment?: CustomerPayment
  plan?: InstallmentPlan
  purchase?: PurchaseBill
  supplierPayment?: SupplierPayment
}

export interface KhataEntry extends KhataRow {
  /** the running balance after this row */
  balance: number
}

/** The rows of one customer or supplier, oldest first. */
export type KhataLedger = readonly KhataEntry[]

/**
 * Puts the rows in order with their running balance. The stored balance is the true one: where the rows do not add up
 * to it, the rest stands in an opening row.
 */
export function finalizeKhata(rows: readonly KhataRow[], storedBalance: number, partyCreatedAt: number): KhataLedger {
  const sorted = rows.toSorted((a, b) => a.at - b.at)
  const gap = roundMoney(storedBalance - sorted.reduce((sum, row) => sum + row.debit - row.credit, 0))
  if (!showsAsZero(gap)) {
    const first = sorted[0]?.at
    const at = first === undefined || partyCreatedAt < first ? partyCreatedAt : first - 1
    const amounts = { debit: Math.max(gap, 0), credit: Math.max(-gap, 0) }
    sorted.unshift({ at, kind: 'open', title: 'Opening / purana balance', detail: 'Pehle ka hisaab', ...amounts })
  }
  let balance = 0
  return sorted.map((row) => {
    balance = roundMoney(balance + row.debit - row.credit)
    return { ...row, balance }
  })
}

/** A payment in one direction is a credit, in the other a debit. */
export const paymentSides = (amount: number): Pick<KhataRow, 'debit' | 'credit'> => ({
  debit: Math.max(-amount, 0),
  credit: Math.max(amount, 0),
})

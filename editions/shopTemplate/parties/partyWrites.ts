import { liveDoc } from '#core/database/documents/documents.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { exceeds, isDue } from '#core/formats/tolerances.ts'
import type { BooksKind, TradeKind } from '../BooksKind.ts'
import { accountsOf, addRecord, changeRecord, neededRecord } from '../records.ts'
import { bringBackParty } from './bringBackParty.ts'
import type { BooksCustomer, BooksSupplier, TradeCustomer } from './party.ts'
import type { BooksPayment } from './payment.ts'

function checkName(name: string | undefined): void {
  if (name?.trim() === '') refuse('Naam likhein')
}

export function addCustomer(tx: Tx, kind: BooksKind, uid: string, values: Partial<TradeCustomer>): BooksCustomer {
  checkName(values.name ?? '')
  return addRecord(tx, kind.families.customers, uid, values)
}

export function changeCustomer(tx: Tx, kind: BooksKind, uid: string, changes: Partial<TradeCustomer>): BooksCustomer {
  checkName(changes.name)
  return changeRecord(tx, kind.families.customers, uid, changes, 'Customer')
}

/** Adds a vehicle or a site to those that the customer has now. */
export function addCustomerSite(tx: Tx, { families }: TradeKind, uid: string, site: string): void {
  const { sites } = neededRecord(tx, families.customers, uid, 'Customer')
  if (!sites.includes(site)) changeRecord(tx, families.customers, uid, { sites: [...sites, site] }, 'Customer')
}

export function deleteCustomer(tx: Tx, kind: BooksKind, uid: string): void {
  if (isDue(Math.abs(tally(tx, accountsOf(kind.prefix).receivable, uid)))) refuse('Pehle khata clear karein')
  removeDoc(tx, kind.families.customers, uid)
}

export function addSupplier(tx: Tx, kind: BooksKind, uid: string, values: Partial<BooksSupplier>): BooksSupplier {
  checkName(values.name ?? '')
  return addRecord(tx, kind.families.suppliers, uid, values)
}

export function changeSupplier(tx: Tx, kind: BooksKind, uid: string, changes: Partial<BooksSupplier>): BooksSupplier {
  checkName(changes.name)
  return changeRecord(tx, kind.families.suppliers, uid, changes, 'Supplier')
}

export function deleteSupplier(tx: Tx, kind: BooksKind, uid: string): void {
  if (isDue(Math.abs(tally(tx, accountsOf(kind.prefix).payable, uid)))) refuse('Pehle hisaab clear karein')
  removeDoc(tx, kind.families.suppliers, uid)
}

type NewPayment = Pick<BooksPayment, 'kind' | 'party' | 'amount'> & Partial<BooksPayment>

/** Below 0 the money goes back: what a customer had paid too much, or a supplier in advance. The same uid twice is one. */
export function addPayment(tx: Tx, kind: BooksKind, uid: string, payment: NewPayment): BooksPayment {
  const { customers, suppliers, payments } = kind.families
  const saved = liveDoc(tx, payments, uid)
  if (saved) return saved
  const isSupplier = payment.kind === kind.supplierSide
  if (isSupplier) neededRecord(tx, suppliers, payment.party, 'Supplier')
  else neededRecord(tx, customers, payment.party, 'Customer')
  if (!payment.amount) refuse('Raqam likhein')
  const { receivable, payable } = accountsOf(kind.prefix)
  const advance = Math.max(-tally(tx, isSupplier ? payable : receivable, payment.party), 0)
  if (exceeds(-payment.amount, advance)) refuse(`Sirf Rs. ${amountText(advance)} wapas ho sakte hain`)
  return addRecord(tx, payments, uid, payment)
}

/** The money is owed again. */
export function deletePayment(tx: Tx, kind: BooksKind, uid: string): void {
  const payment = removeDoc(tx, kind.families.payments, uid)
  if (!payment) return
  bringBackParty(tx, kind, payment.kind, payment.party)
}

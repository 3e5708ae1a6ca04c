import { memoize } from '#core/database/memoize.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { phoneKey, sameName } from '#core/formats/texts.ts'
import { isDue, showsAsZero } from '#core/formats/tolerances.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { isMoneyKind, type WalletTx, walletCustomerKey } from '#editions/shared/wallet/walletTx.ts'
import { findRecords } from '#kit/formats/matchesSearch.ts'
import { customerAccountText } from '../accounts/bankCatalogue.ts'
import { transactionsBetween, type WalletBook } from '../book/walletBook.ts'

/** A customer as met in the transactions: wallet agents keep no list of them. */
export interface WalletCustomer {
  key: string
  name: string
  phone: string
  cnic: string
  udhaarGiven: number
  wasooli: number
  /** transactions other than paying back */
  count: number
  amount: number
  /** the time of the newest row */
  at: number
  /** newest first */
  rows: readonly WalletTx[]
}

/** Below 0 the customer has paid in advance. */
export const remainingUdhaar = (customer: WalletCustomer): number => roundMoney(customer.udhaarGiven - customer.wasooli)

export const hasAdvance = (customer: WalletCustomer): boolean => isDue(-remainingUdhaar(customer))

export const owes = (customer: WalletCustomer): boolean => isDue(remainingUdhaar(customer))

export const customerLabel = ({ name, phone }: WalletCustomer): string => name || phone

/** The names under which a customer took udhaar, and then those under which he paid, the newest first. */
export function namesInKhata({ rows }: Pick<WalletCustomer, 'rows'>): string[] {
  const takenAndPaid = [rows.filter(({ udhaar }) => udhaar > 0), rows.filter(({ type }) => type === 'wasooli')]
  return takenAndPaid.flat().flatMap(({ customerName }) => customerName || [])
}

/** The list hands out the same rows until one of them changes, so each customer is added up once. */
const groupWalletCustomer = memoize((rows: readonly WalletTx[]): WalletCustomer => {
  const [key, at] = [walletCustomerKey(rows[0]), rows[0].createdAt]
  const customer = { key, at, rows, name: '', phone: '', cnic: '', udhaarGiven: 0, wasooli: 0, count: 0, amount: 0 }
  for (const row of rows) {
    customer.name ||= row.customerName
    customer.phone ||= row.phone
    customer.cnic ||= row.cnic
    if (row.type === 'wasooli') customer.wasooli += row.amount
    else {
      customer.udhaarGiven += row.udhaar
      customer.count++
      customer.amount += row.amount
    }
  }
  // somebody else may have sent money to his number since: that one owes nothing
  const [name] = showsAsZero(remainingUdhaar(customer)) ? [] : namesInKhata(customer)
  if (!name) return customer
  const cnic = rows.find((row) => row.cnic && mayBeOneName(row.customerName, name))?.cnic ?? ''
  return { ...customer, name, cnic }
})

export function customerByKey(book: WalletBook, key: string): WalletCustomer | undefined {
  const rows = book.transactions.where('customer', key)
  return rows.length > 0 ? groupWalletCustomer(rows) : undefined
}

const customersOf = (book: WalletBook, keys: Iterable<string>) =>
  [...keys].flatMap((key) => customerByKey(book, key) ?? [])

/** All of them, the one who came last first. */
export const walletCustomers = memoize((book: WalletBook): readonly WalletCustomer[] =>
  customersOf(book, book.transactions.values('customer')).sort((a, b) => b.at - a.at),
)

const debts = (book: WalletBook) => [...book.owed].filter(([, due]) => isDue(due))

export const owingCount = (book: WalletBook): number => debts(book).length

/** Those who owe, the one who came last first. */
export const owingCustomers = (book: WalletBook): WalletCustomer[] =>
  customersOf(
    book,
    debts(book).map(([key]) => key),
  ).sort((a, b) => b.at - a.at)

const beginningsOf = (name: string) =>
  name
    .trim()
    .toLowerCase()
    .split(/\s+/)
    .map((word) => word.slice(0, 2))

/** Whether two names may be one, written in two ways: "Aly" and "Ali Raza". */
export function mayBeOneName(a: string, b: string): boolean {
  const [short, long] = [a, b].map(beginningsOf).sort((one, other) => one.length - other.length)
  return short.every((beginning) => long.includes(beginning))
}

/** Up to five who owe and have a word that begins like one of the typed ones: "Aly Raza" may be Ali Raza. */
export function debtorsLike(book: WalletBook, typed: string): WalletCustomer[] {
  const typedOnes = beginningsOf(typed)
  return owingCustomers(book)
    .filter(({ name }) => beginningsOf(name).some((beginning) => typedOnes.includes(beginning)))
    .slice(0, 5)
}

export const udhaarReceivable = (book: WalletBook): number =>
  [...book.owed.values()].reduce((sum, due) => sum + Math.max(due, 0), 0)

/**
 * By phone number, else by name; of several with that name the one without a number whose key was `picked`, or one who owes. Who owes
 * is also found by a name that his khata had before.
 */
export function customerByPhoneOrName(
  book: WalletBook,
  phone: string,
  name: string,
  picked = '',
): WalletCustomer | undefined {
  const byPhone = customerByKey(book, phoneKey(phone))
  if (byPhone || !name.trim()) return byPhone
  const isNamed = (customer: WalletCustomer) => sameName(customer.name, name)
  const known = customerByKey(book, picked)
  if (known && !known.phone && isNamed(known)) return known
  const owing = owingCustomers(book)
  return (
    owing.find(isNamed) ??
    walletCustomers(book).find(isNamed) ??
    owing.find((customer) => namesInKhata(customer).some((before) => sameName(before, name)))
  )
}

export const mostVisitsFirst = (a: WalletCustomer, b: WalletCustomer): number => b.count - a.count || b.at - a.at

/** Up to eight who came more than once, and lately. */
export function frequentWalletCustomers(book: WalletBook, now: number): WalletCustomer[] {
  const lately = transactionsBetween(book, { start: now - 14 * dayLength, end: Number.POSITIVE_INFINITY })
  return customersOf(book, new Set(lately.map(walletCustomerKey)))
    .filter(({ count }) => count >= 2)
    .sort(mostVisitsFirst)
    .slice(0, 8)
}

/** The first of these customers whom a typed text finds. */
export function searchCustomers(
  customers: readonly WalletCustomer[],
  text: string,
  most = customers.length,
): WalletCustomer[] {
  return findRecords(customers, text, ({ name, phone, cnic }) => [name, phone, cnic], most)
}

interface MoneyFlow {
  title: string
  isIncoming: boolean
  count: number
  amount: number
}

/** How much went between each of the shop's accounts and each of the customer's, the largest sum first. */
export function customerFlows({ rows }: WalletCustomer): MoneyFlow[] {
  const theirs = (tx: WalletTx) => customerAccountText(tx) || tx.phone || '-'
  const groups = Map.groupBy(
    rows.filter(({ type }) => isMoneyKind(type)),
    (tx) => JSON.stringify([tx.accountId, tx.type === 'buy', theirs(tx)]),
  )
  return [...groups.values()]
    .map((txs) => {
      const isIncoming = txs[0].type === 'buy'
      const sides = [txs[0].accountName, theirs(txs[0])]
      const title = (isIncoming ? sides.reverse() : sides).join('  →  ')
      return { title, isIncoming, count: txs.length, amount: sumOf(txs, (tx) => tx.amount) }
    })
    .sort((a, b) => b.amount - a.amount)
}

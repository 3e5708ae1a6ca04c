import { memoize } from '#core/database/memoize.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { nameKey, phoneKey, phoneKeys, sameName } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { isMoneyKind, khataOf, typedKhata, type WalletTx, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { findRecords, type SearchedTexts } from '#kit/formats/matchesSearch.ts'
import { customerAccountText } from '../accounts/bankCatalogue.ts'
import { transactionsBetween, type WalletBook } from '../book/walletBook.ts'

/** A customer as met in the transactions: wallet agents keep no list of them. */
export interface WalletCustomer {
  key: string
  name: string
  phone: string
  cnic: string
  /** all names that his khata has had, as keys: of two with one number each finds it */
  names: readonly string[]
  /** all numbers that stand on it, as keys: beside his name each is his, for one may have been corrected on some entries only */
  numbers: readonly string[]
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

/** The list hands out the same rows until one of them changes, so each customer is added up once. */
const groupWalletCustomer = memoize((rows: readonly WalletTx[]): WalletCustomer => {
  const [taken, paid] = [rows.filter(({ udhaar }) => udhaar > 0), rows.filter(({ type }) => type === 'wasooli')]
  // Who sends cash to somebody's number is not he. Who pays back is called as he was when he took it, or as that was corrected.
  const his = taken.length + paid.length > 0 ? [...taken, ...paid] : rows
  const visits = rows.filter(({ type }) => type !== 'wasooli')
  const key = khataOf(rows[0])
  // but the number that has opened his khata is his, also when he took udhaar by his name alone
  const opened = rows.find(({ phone }) => typedKhata({ phone, customerName: '' }) === key)
  return {
    key,
    at: rows[0].createdAt,
    rows,
    name: his.find(({ customerName }) => customerName)?.customerName ?? '',
    phone: (his.find(({ phone }) => phone) ?? opened)?.phone ?? '',
    cnic: his.find(({ cnic }) => cnic)?.cnic ?? '',
    names: [...new Set(his.map(({ customerName }) => nameKey(customerName)))].filter(Boolean),
    numbers: [...new Set(his.flatMap(({ phone }) => phoneKeys(phone)))],
    udhaarGiven: sumOf(taken, ({ udhaar }) => udhaar),
    wasooli: sumOf(paid, ({ amount }) => amount),
    count: visits.length,
    amount: sumOf(visits, ({ amount }) => amount),
  }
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

export const udhaarReceivable = (book: WalletBook): number =>
  [...book.owed.values()].reduce((sum, due) => sum + Math.max(due, 0), 0)

/** Of two of one name first the one who owes, else the one who came last. Who is called so today goes before who once was. */
const known = memoize((book: WalletBook) => {
  const customers = [...owingCustomers(book), ...walletCustomers(book)]
  const called = (keysOf: (one: WalletCustomer) => readonly string[]) =>
    customers.flatMap((one) => keysOf(one).map((key) => ({ key, one })))
  return {
    byNumber: Map.groupBy(
      called(({ phone }) => phoneKeys(phone)),
      ({ key }) => key,
    ),
    byName: Map.groupBy([...called(({ name }) => [nameKey(name)]), ...called(({ names }) => names)], ({ key }) => key),
  }
})

/** What has no digits is no number. */
const byNumber = (book: WalletBook, phone: string) =>
  phoneKey(phone) ? known(book).byNumber.get(phoneKey(phone))?.[0].one : undefined

/** By his number, else by his name, but not with the khata `left`. One of that name who has another number is somebody else. */
export function customerByPhoneOrName(
  book: WalletBook,
  phone: string,
  name: string,
  left?: string,
): WalletCustomer | undefined {
  const so = name.trim() ? known(book).byName.get(nameKey(name)) : undefined
  const named = so?.find(({ one }) => one.key !== left)?.one
  const isOther = phoneKey(phone) && named?.phone && !named.numbers.includes(phoneKey(phone))
  return byNumber(book, phone) ?? (isOther ? undefined : named)
}

/**
 * Whether nobody but the customer of an entry is on his khata: whoever puts his name or number right there stays who he is. What was
 * paid back since then was for him, and a visit that names nobody and left no udhaar is no one else's.
 */
function isAlone({ rows }: WalletCustomer, { uid, createdAt }: WalletTx, name: string): boolean {
  const tells = (tx: WalletTx) =>
    tx.type === 'wasooli' ? tx.createdAt <= createdAt : tx.customerName !== '' || tx.udhaar > 0
  const others = rows.filter((tx) => tx.uid !== uid && tells(tx))
  return others.length === 0 || (name.trim() !== '' && others.some((tx) => sameName(tx.customerName, name)))
}

/**
 * Whose khata an entry is on: that of the customer who was pressed, else of who is known by the typed number or name. A new
 * customer's follows from his number or name; empty means that.
 */
export function khataFor(
  book: WalletBook,
  typed: Pick<WalletTx, 'phone' | 'customerName'> & { khata?: string },
  edited?: WalletTx,
): string {
  const [phone, name] = [typed.phone.trim(), typed.customerName]
  if (typed.khata) return typed.khata
  if (!typedKhata(typed)) return ''
  const before = edited && customerByKey(book, khataOf(edited))
  const [hasName, hasNumber] = [edited && sameName(edited.customerName, name), phone === edited?.phone]
  if (before && hasName && hasNumber) return before.key
  const isHis = edited && before && isAlone(before, edited, name)
  if (isHis && hasName && !byNumber(book, phone)) return before.key
  const known = customerByPhoneOrName(book, phone, name, before?.key)
  if (known) return known.key
  if (isHis && hasNumber) return before.key
  // whoever had this number or name before was corrected, and keeps his khata
  return customerByKey(book, typedKhata(typed)) ? walletTxs.newId() : ''
}

export const mostVisitsFirst = (a: WalletCustomer, b: WalletCustomer): number => b.count - a.count || b.at - a.at

/** Up to eight who came more than once, and lately. */
export function frequentWalletCustomers(book: WalletBook, now: number): WalletCustomer[] {
  const lately = transactionsBetween(book, { start: now - 14 * dayLength, end: Number.POSITIVE_INFINITY })
  return customersOf(book, new Set(lately.map(khataOf)))
    .filter(({ count }) => count >= 2)
    .sort(mostVisitsFirst)
    .slice(0, 8)
}

export const customerTexts = ({ name, phone, cnic, names }: WalletCustomer): SearchedTexts => [name, phone, cnic, names]

/** The first of these customers whom a typed text finds. */
export function searchCustomers(
  customers: readonly WalletCustomer[],
  text: string,
  most = customers.length,
): WalletCustomer[] {
  return findRecords(customers, text, customerTexts, most)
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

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
  /** all that his khata is known by, as keys; none where nothing was ever owed or paid */
  names: ReadonlySet<string>
  numbers: ReadonlySet<string>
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
  const khata = [...taken, ...paid]
  // who sent money to his number in cash is not he
  const his = khata.length > 0 ? khata : rows
  const visits = rows.filter(({ type }) => type !== 'wasooli')
  return {
    key: khataOf(rows[0]),
    at: rows[0].createdAt,
    rows,
    name: his.find(({ customerName }) => customerName)?.customerName ?? '',
    phone: his.find(({ phone }) => phone)?.phone ?? '',
    cnic: his.find(({ cnic }) => cnic)?.cnic ?? '',
    names: new Set(khata.map(({ customerName }) => nameKey(customerName)).filter(Boolean)),
    numbers: new Set(khata.flatMap(({ phone }) => phoneKeys(phone)).filter(Boolean)),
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

/** What a form knows of a customer: his khata once it was pressed, and what was typed. */
type Typed = Pick<WalletTx, 'khata' | 'phone' | 'customerName'>

const hasKhata = ({ names, numbers }: WalletCustomer) => names.size + numbers.size > 0

const khatas = memoize((book: WalletBook) => walletCustomers(book).filter(hasKhata))

/** The khatas that have the typed name or number. */
const khatasNamed = (book: WalletBook, { phone, customerName }: Typed) =>
  khatas(book).filter(({ names, numbers }) => names.has(nameKey(customerName)) || numbers.has(phoneKey(phone)))

const allows = (known: ReadonlySet<string>, typed: string) => typed === '' || known.size === 0 || known.has(typed)

/**
 * Whose khata a form is about: the one that was pressed, else the only one that the typed name and number mean, else a new one
 * or the entry's `own`. Nothing where they may mean several or disagree: the user has to press one.
 */
export function khataMeant(book: WalletBook, typed: Typed, own = ''): string | undefined {
  if (typed.khata) return typed.khata
  const [one, another] = khatasNamed(book, typed)
  if (!one) return own || newKhata(book, typed)
  const isHe = allows(one.names, nameKey(typed.customerName)) && allows(one.numbers, phoneKey(typed.phone))
  return isHe && !another ? one.key : undefined
}

/** The khata of this key, unless its customer has only ever paid cash. */
export function khataByKey(book: WalletBook, key = ''): WalletCustomer | undefined {
  const customer = customerByKey(book, key)
  return customer && hasKhata(customer) ? customer : undefined
}

export function newKhata(book: WalletBook, typed: Typed): string {
  const key = typedKhata(typed)
  return khataByKey(book, key) ? walletTxs.newId() : key
}

/** Whom a form offers: the khatas of that name or number, and who owes and is called alike, as "Aly" and "Ali Raza". */
export function khatasLike(book: WalletBook, typed: Typed): WalletCustomer[] {
  const beginnings = nameKey(typed.customerName).match(/(?<!\S)\S{2}/g) ?? []
  const isAlike = ({ names }: WalletCustomer) =>
    [...names].some((name) => beginnings.some((beginning) => ` ${name}`.includes(` ${beginning}`)))
  return [...new Set([...khatasNamed(book, typed), ...owingCustomers(book).filter(isAlike)])]
}

/** By his number, else by his name. */
export const customerByPhoneOrName = (book: WalletBook, phone: string, name: string): WalletCustomer | undefined =>
  khatas(book).find(({ numbers }) => numbers.has(phoneKey(phone))) ??
  customerByKey(book, typedKhata({ phone, customerName: '' })) ??
  walletCustomers(book).find((customer) => name && sameName(customer.name, name))

export const mostVisitsFirst = (a: WalletCustomer, b: WalletCustomer): number => b.count - a.count || b.at - a.at

/** Up to eight who came more than once, and lately. */
export function frequentWalletCustomers(book: WalletBook, now: number): WalletCustomer[] {
  const lately = transactionsBetween(book, { start: now - 14 * dayLength, end: Number.POSITIVE_INFINITY })
  return customersOf(book, new Set(lately.map(khataOf)))
    .filter(({ count }) => count >= 2)
    .sort(mostVisitsFirst)
    .slice(0, 8)
}

export const customerTexts = ({ name, phone, cnic }: WalletCustomer): SearchedTexts => [name, phone, cnic]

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

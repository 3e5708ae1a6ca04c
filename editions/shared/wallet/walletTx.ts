import { type DocOf, docFamily, newestFirst } from '#core/database/documents/docFamily.ts'
import { decimal, integer, text, type ValuesOf } from '#core/database/field.ts'
import { digitsOf } from '#core/formats/texts.ts'

const fields = {
  type: text('sale'),
  /** the shop's own account; empty or "cash": the cash in hand */
  accountId: text(),
  accountName: text(),
  /** of kind `cash` negative when money was taken out */
  amount: decimal(),
  /** taken from the customer */
  charges: decimal(),
  /** what it cost the shop */
  cost: decimal(),
  profit: decimal(),
  customerName: text(),
  phone: text(),
  /** the transaction id that the wallet or bank printed */
  tid: text(),
  note: text(),
  createdAt: integer(),
  /** the receiving side of an own transfer */
  toAccountId: text(),
  toAccountName: text(),
  /** the part of the total that the customer still owes */
  udhaar: decimal(),
  /** from the wallet's company */
  commission: decimal(),
  cnic: text(),
  /** an expense's category */
  cat: text(),
  custBank: text(),
  custAcc: text(),
  custTitle: text(),
  /** the customer's khata, where he was known when the entry was saved */
  khata: text(),
}

type Values = ValuesOf<typeof fields>

/** The books of sums: what has moved by account, and what is owed by customer. */
export const walletTallies = { moved: 'ep.moved', owed: 'ep.owed' }

/**
 * The khata that a number, or a name without one, opens. Empty without either. Sums are stored under this key, and all devices
 * have to make the same: whose number it is says `phoneKeys`.
 */
export const typedKhata = ({ phone, customerName }: Pick<Values, 'phone' | 'customerName'>): string =>
  digitsOf(phone).slice(-10) || customerName.trim().toLowerCase()

/** Whose khata an entry is on: that of the customer who was known. Of a new one number and name say it. */
export const khataOf = (tx: Pick<Values, 'khata' | 'phone' | 'customerName'>): string => tx.khata || typedKhata(tx)

/** A transaction id is the same in any letter case. */
export const tidKey = (tid: string): string => tid.trim().toLowerCase()

const keyList = (key: string) => (key ? [key] : [])

/** Every movement of money that a wallet agent handles; a phone shop keeps its mobile loads here too. */
export const walletTxs = docFamily('ep_tx', '', fields, {
  onRestore: 'keep',
  time: 'createdAt',
  order: newestFirst('createdAt'),
  load: 'history',
  postVersion: 3,
  indexes: { customer: (tx) => keyList(khataOf(tx)), printedId: (tx) => keyList(tidKey(tx.tid)) },
  post(tx, post) {
    for (const [id, amount] of walletMovements(tx)) post(walletTallies.moved, id, amount)
    const owed = tx.type === 'wasooli' ? -tx.amount : tx.udhaar
    const customer = owed !== 0 && khataOf(tx)
    if (customer) post(walletTallies.owed, customer, owed)
  },
})

export type WalletTx = DocOf<typeof walletTxs>

/** Kinds that a customer's money passes through, and those of them that send it. */
export const moneyKinds = ['sale', 'buy', 'transfer', 'bill', 'load'] as const
export type MoneyKind = (typeof moneyKinds)[number]

export const isMoneyKind = (type: string): type is MoneyKind => (moneyKinds as readonly string[]).includes(type)
export const isSendingKind = (type: string): boolean => isMoneyKind(type) && type !== 'buy'

const kinds: Record<string, { label: string; icon: string }> = {
  sale: { label: 'Sale (Bhejna)', icon: 'cash_in' },
  buy: { label: 'Buy (Lena)', icon: 'cash_out' },
  transfer: { label: 'Bank Transfer', icon: 'transfer' },
  bill: { label: 'Bill Payment', icon: 'bill' },
  load: { label: 'Mobile Load', icon: 'load' },
  purchase: { label: 'Balance Khareed', icon: 'buy_balance' },
  cash: { label: 'Cash Jama / Nikala', icon: 'wallet_green' },
  self: { label: 'Apna Transfer', icon: 'transfer' },
  wasooli: { label: 'Udhaar Wasooli', icon: 'due_list' },
  commission: { label: 'Company Commission', icon: 'profit' },
  expense: { label: 'Kharcha (Expense)', icon: 'expense' },
}

/** What a customer owed before the shop kept its book here: it moves no money. The type is its own label. */
export const oldUdhaar = 'Purana udhaar'

export const labelWalletTxType = (type: string): string => kinds[type]?.label ?? type
export const walletTxKinds = Object.keys(kinds)

/** A label or an account's name without its part in brackets. */
export const shortName = (name: string): string => (name.includes('(') ? name.replace(/ \(.*\)/, '') : name)

export const shortWalletTxLabel = (type: string): string => shortName(labelWalletTxType(type))

export const walletTxIcon = (type: string): string => kinds[type]?.icon ?? 'sell_balance'

type Amounts = Pick<Values, 'type' | 'amount' | 'charges' | 'cost' | 'commission' | 'udhaar'>

/** What the customer pays for sending, or gets when cash is paid out. */
export const walletTxTotal = ({ type, amount, charges }: Pick<Amounts, 'type' | 'amount' | 'charges'>): number =>
  isSendingKind(type) ? amount + charges : amount - charges

export const walletPaidNow = (tx: Pick<Amounts, 'type' | 'amount' | 'charges' | 'udhaar'>): number =>
  walletTxTotal(tx) - tx.udhaar

/** What a movement earns the shop. Money that only changes place earns nothing but costs its fee. */
export function walletProfit({ type, amount, charges, cost, commission }: Omit<Amounts, 'udhaar'>): number {
  if (isMoneyKind(type)) return charges - cost + commission
  if (type === 'commission') return amount
  if (type === 'expense') return -amount
  return type === 'purchase' || type === 'self' ? -cost || 0 : 0
}

/** The cash in hand among the accounts. */
export const cashId = 'cash'

type Moved = Amounts & Pick<Values, 'accountId' | 'toAccountId'>
type Movement = readonly [id: string, amount: number]

const both = (from: string, amount: number, to: string, other: number): Movement[] => [
  [from, amount],
  [to, other],
]

/** What a transaction adds to the balances of the shop's accounts and its cash. */
export function walletMovements(tx: Moved): Movement[] {
  const account = tx.accountId || cashId
  const { type, amount, charges, cost } = tx
  // a phone shop's loads name no account: their commission is in the profit alone
  const earned = tx.accountId ? tx.commission - cost : 0
  if (isSendingKind(type)) return both(account, earned - amount, cashId, walletPaidNow(tx))
  if (type === 'buy') return both(account, earned + amount, cashId, charges - amount)
  if (type === 'purchase') return both(account, amount, cashId, -amount - cost)
  if (type === 'self') return both(account, -amount - cost, tx.toAccountId || cashId, amount)
  if (type === 'cash') return [[cashId, amount]]
  if (type === 'wasooli' || type === 'commission') return [[account, amount]]
  return type === 'expense' ? [[account, -amount]] : []
}

export const walletEffectOn = (tx: Moved, id: string): number =>
  walletMovements(tx).reduce((sum, [moved, amount]) => (moved === id ? sum + amount : sum), 0)

const side = (id: string, name: string) => (id === '' || id === cashId ? 'Cash' : name)

/** What a transaction was: of two kinds the amount tells the direction. */
export function walletTxLabel({ type, amount }: Pick<WalletTx, 'type' | 'amount'>): string {
  if (type === 'cash') return amount >= 0 ? 'Cash Jama' : 'Cash Nikala'
  return type === 'wasooli' && amount < 0 ? 'Advance wapas' : labelWalletTxType(type)
}

/** A transaction in one line, as lists show it. */
export function walletTxTitle(tx: WalletTx): string {
  const label = shortName(walletTxLabel(tx))
  if (tx.type === 'cash') return label
  const account = side(tx.accountId, tx.accountName)
  if (tx.type === 'self') return `${label} • ${account} se ${side(tx.toAccountId, tx.toAccountName)}`
  if (['expense', 'wasooli', 'commission'].includes(tx.type)) return `${label} • ${account}`
  return tx.accountName ? `${label} • ${tx.accountName}` : label
}

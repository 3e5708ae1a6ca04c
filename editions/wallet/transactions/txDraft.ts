import { filled } from '#core/formats/present.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { type ChargeQuote, type ChargesTable, quoteCharges } from '#editions/shared/wallet/chargesTable.ts'
import { isMoneyKind, isSendingKind, type WalletTx } from '#editions/shared/wallet/walletTx.ts'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { type WalletBook, walletAccountLabel } from '../book/walletBook.ts'
import type { WalletTxValues } from '../book/walletTxProblem.ts'
import { customerByPhoneOrName, khataFor, type WalletCustomer } from '../customers/walletCustomer.ts'
import type { WalletReceiptFields } from '../receiptFill/parseWalletReceipt.ts'

/** The transaction form as it is typed. */
export interface TxDraft {
  type: string
  accountId: string
  amount: string
  /** none while the charges follow the table */
  typedCharges?: number
  /** of a purchase */
  cost: string
  customerName: string
  /** of a customer who was pressed, until another name or number is typed */
  khata: string
  /** the name came from a known number, and goes again with it */
  isNameKnown: boolean
  phone: string
  cnic: string
  tid: string
  note: string
  isUdhaar: boolean
  paidNow: string
  custBank: string
  custAcc: string
  custTitle: string
}

const noCustomer = { customerName: '', khata: '', isNameKnown: false, phone: '', cnic: '' }
const noBank = { custBank: '', custAcc: '', custTitle: '' }

export const emptyDraft = (type: string, accountId: string): TxDraft => ({
  ...{
    type,
    accountId,
    amount: '',
    typedCharges: undefined,
    cost: '',
    tid: '',
    note: '',
    isUdhaar: false,
    paidNow: '',
  },
  ...noCustomer,
  ...noBank,
})

/** A stored transaction in its form. It keeps its charges until somebody types others. */
export function draftOf(tx: WalletTx): TxDraft {
  const { customerName, phone, cnic, tid, note, custBank, custAcc, custTitle } = tx
  return {
    ...emptyDraft(tx.type, tx.accountId),
    ...{ customerName, phone, cnic, tid, note, custBank, custAcc, custTitle },
    amount: numberFieldText(tx.amount),
    typedCharges: tx.charges,
    cost: numberFieldText(tx.cost),
    isUdhaar: tx.udhaar > 0,
    paidNow: tx.udhaar > 0 ? numberFieldText(roundMoney(tx.amount + tx.charges - tx.udhaar)) : '',
  }
}

const accountKinds = ['sale', 'buy', 'transfer']

export const asksBankDetails = (table: ChargesTable, { type }: Pick<TxDraft, 'type'>): boolean =>
  table.customerBankDetails && accountKinds.includes(type)

function quoteOf(draft: TxDraft, amount: number, table: ChargesTable, edited?: WalletTx): ChargeQuote {
  const { type } = draft
  if (!isMoneyKind(type)) return { charges: 0, cost: moneyIn(draft.cost), commission: 0 }
  // Correcting a phone number must not change an old day's profit.
  const quote = edited?.type === type && edited.amount === amount ? edited : quoteCharges(table, type, amount)
  const charges = draft.typedCharges ?? (amount > 0 ? quote.charges : 0)
  return { charges, cost: quote.cost, commission: quote.commission }
}

/** The transaction that the form stands for. */
export function draftValues(draft: TxDraft, book: WalletBook, table: ChargesTable, edited?: WalletTx): WalletTxValues {
  const { type, accountId } = draft
  const amount = moneyIn(draft.amount)
  const quote = quoteOf(draft, amount, table, edited)
  const unpaid = roundMoney(amount + quote.charges - moneyIn(draft.paidNow))
  // What the form does not show is not stored; an edit leaves it as it is.
  const bank = asksBankDetails(table, draft) ? draft : (edited ?? noBank)
  const customer = isMoneyKind(type) ? draft : (edited ?? noCustomer)
  const udhaar = draft.isUdhaar && isSendingKind(type) ? Math.max(unpaid, 0) : 0
  return {
    ...{ type, accountId, amount, ...quote, toAccountId: '', toAccountName: '', cat: '' },
    accountName: edited?.accountId === accountId ? edited.accountName : walletAccountLabel(book, accountId),
    udhaar,
    khata: khataFor(book, customer, edited),
    customerName: customer.customerName.trim(),
    phone: customer.phone.trim(),
    cnic: customer.cnic.trim(),
    tid: draft.tid.trim(),
    note: draft.note.trim(),
    custBank: bank.custBank,
    custAcc: bank.custAcc.trim(),
    custTitle: bank.custTitle.trim(),
  }
}

export const withKind = (draft: TxDraft, type: string): TxDraft =>
  type === draft.type
    ? draft
    : { ...draft, type, typedCharges: undefined, isUdhaar: draft.isUdhaar && isSendingKind(type) }

const bankOf = ({ custBank, custAcc, custTitle }: typeof noBank) => ({ custBank, custAcc, custTitle })

const lastBankOf = (rows: WalletCustomer['rows'], type: string) =>
  bankOf(rows.find((tx) => tx.type === type && (tx.custBank || tx.custAcc)) ?? noBank)

export const withCustomer = (draft: TxDraft, { key, name, phone, cnic, rows }: WalletCustomer): TxDraft => ({
  ...{ ...draft, customerName: name, khata: key, phone, cnic, isNameKnown: phone !== '' },
  ...lastBankOf(rows, draft.type),
})

/** A known number fills what is still empty. What an earlier number filled goes, so that no stranger gets it. */
export function withPhone(draft: TxDraft, phone: string, book: WalletBook): TxDraft {
  const [before, known] = [draft.phone, phone].map((number) => customerByPhoneOrName(book, number, ''))
  const next = { ...draft, phone, khata: '' }
  if (draft.isNameKnown && before && before !== known) {
    if (next.cnic === before.cnic) next.cnic = ''
    const bank = lastBankOf(before.rows, draft.type)
    if (next.custAcc === bank.custAcc && next.custBank === bank.custBank) Object.assign(next, noBank)
  }
  if (next.isNameKnown || !next.customerName)
    Object.assign(next, { customerName: known?.name ?? '', isNameKnown: known !== undefined })
  if (!known) return next
  const hasBank = Object.values(bankOf(next)).some(Boolean)
  return { ...next, cnic: next.cnic || known.cnic, ...(!hasBank && lastBankOf(known.rows, draft.type)) }
}

/** Takes over what was read from a screenshot or message. Empty fields leave the form alone. */
export function withReceipt(start: TxDraft, read: WalletReceiptFields, book: WalletBook, table: ChargesTable): TxDraft {
  const switched = withKind(start, read.type || start.type)
  const known = read.mobile ? withPhone(switched, read.mobile, book) : switched
  const accountId = book.accountById(read.shopAccountId)?.uid
  const draft = {
    ...known,
    ...filled({ accountId, amount: numberFieldText(read.amount), tid: read.tid }),
    ...(read.name && { customerName: read.name, khata: '', isNameKnown: false }),
  }
  // The receipt's bank must not stand beside an account number that was only remembered.
  if (read.bankCode && read.bankCode !== draft.custBank)
    Object.assign(draft, { custBank: read.bankCode, custAcc: start.custAcc, custTitle: start.custTitle })
  if (read.accountNo && read.accountNo !== read.mobile) draft.custAcc = read.accountNo
  if (read.name && asksBankDetails(table, draft)) draft.custTitle = read.name
  if (read.billRef && !draft.note) draft.note = `Ref ${read.billRef}`
  return draft
}

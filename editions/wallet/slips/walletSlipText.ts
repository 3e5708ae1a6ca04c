import { formatDate } from '#core/formats/dates.ts'
import { moneyText } from '#core/receipts/receipt.ts'
import { centredLines, pairLines, slipPaper } from '#documents/print/slipText.ts'
import {
  isMoneyKind,
  isSendingKind,
  type WalletTx,
  walletPaidNow,
  walletTxLabel,
  walletTxTotal,
} from '#editions/shared/wallet/walletTx.ts'

interface SlipOptions {
  shopName: string
  currency: string
  /** the printer's paper, such as "80mm" */
  paperSize: string
  bankNameFor(code: string): string
}

/** One transaction as a slip of fixed width, for printers that take text. */
export function walletSlipText(tx: WalletTx, { shopName, currency, paperSize, bankNameFor }: SlipOptions): string {
  const width = slipPaper(paperSize).columns
  const row = (label: string, value: string) => pairLines(label, value, width)
  const given = (label: string, value: string) => (value ? row(label, value) : [])
  const money = (amount: number) => moneyText(currency, amount)
  const isSending = isSendingKind(tx.type)
  const isBack = tx.type === 'wasooli' && tx.amount < 0
  const udhaar = [...row('Abhi diye', money(walletPaidNow(tx))), ...row('UDHAAR (BAQI)', money(tx.udhaar))]
  const sums = [
    ...row('Charges', money(tx.charges)),
    ...row(isSending ? 'Kul' : 'Cash mila', money(walletTxTotal(tx))),
    ...(tx.udhaar > 0 ? udhaar : []),
  ]
  return [
    '='.repeat(width),
    ...centredLines(shopName || 'EasyPaisa Shop', width),
    ...centredLines(walletTxLabel(tx), width),
    '-'.repeat(width),
    ...row('Date', formatDate(tx.createdAt, 'dd/MM/yyyy hh:mm a')),
    ...row('Account', tx.accountName),
    ...given('Kahan', tx.toAccountName),
    ...given('Mobile/A.C', tx.phone),
    ...given('Naam', tx.customerName),
    ...given(tx.type === 'buy' ? 'Kis se' : 'Kis mein', tx.custBank && bankNameFor(tx.custBank)),
    ...given('A/C', tx.custAcc),
    ...given('Title', tx.custTitle),
    ...given('TID', tx.tid),
    '-'.repeat(width),
    ...row('Raqam', money(isBack ? -tx.amount : tx.amount)),
    ...(isMoneyKind(tx.type) ? sums : []),
    '='.repeat(width),
    ...centredLines('Shukriya!', width),
    '',
  ].join('\n')
}

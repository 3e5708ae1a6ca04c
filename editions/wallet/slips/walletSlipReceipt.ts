import { formatDate } from '#core/formats/dates.ts'
import { digitsOf } from '#core/formats/texts.ts'
import {
  barcodeTextOf,
  linesBlock,
  type MetaRow,
  moneyText,
  type ReceiptData,
  receiptData,
} from '#core/receipts/receipt.ts'
import { type ReceiptShop, receiptDateTime, receiptHeader } from '#core/receipts/receiptHeader.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { labelWalletTxType, type WalletTx, walletPaidNow, walletTxTotal } from '#editions/shared/wallet/walletTx.ts'

interface WalletSlipOptions {
  /** the logo of the shop's wallet or bank account */
  badgeImage?: string
  /** the name behind a bank's or wallet's code */
  bankNameFor(code: string): string
}

interface Texts {
  title: string
  subtitle: string
  amount: string
  note: string
  /** what the money comes to */
  total: string
  /** what stands at the charges; none where nothing is charged */
  charges?: string
}

const sent = { charges: 'Charges', total: 'Kul cash' }
const paidOut = { charges: 'Charges (-)', total: 'Cash diya' }

const textsByType: Record<string, Texts> = {
  sale: {
    title: 'PAISE BHEJE',
    subtitle: 'Money Transfer Slip',
    amount: 'Bheji gayi raqam',
    note: 'Number aur naam check kar lein. Bheji gayi raqam wapas nahi hoti.',
    ...sent,
  },
  buy: {
    title: 'CASH DIYA',
    subtitle: 'Cash Withdrawal Slip',
    amount: 'Nikali gayi raqam',
    note: 'Raqam counter par gin kar lein.',
    ...paidOut,
  },
  transfer: {
    title: 'BANK TRANSFER',
    subtitle: 'Bank Transfer Slip',
    amount: 'Transfer ki raqam',
    note: 'Account number aur title check kar lein.',
    ...sent,
  },
  bill: {
    title: 'BILL PAYMENT',
    subtitle: 'Bill Payment Slip',
    amount: 'Bill ki raqam',
    note: 'Bill ke sath ye slip sambhal kar rakhein.',
    ...sent,
  },
  load: {
    title: 'MOBILE LOAD',
    subtitle: 'Mobile Load Slip',
    amount: 'Load ki raqam',
    note: 'Load na mile to isi din slip ke sath aayein.',
    ...sent,
  },
  wasooli: {
    title: 'UDHAAR WASOOLI',
    subtitle: 'Payment Receipt',
    amount: 'Wasool ki raqam',
    note: 'Ye slip udhaar ki wasooli ka saboot hai.',
    total: 'Wasool',
  },
  advanceBack: {
    title: 'ADVANCE WAPAS',
    subtitle: 'Payment Receipt',
    amount: 'Wapas di gayi raqam',
    note: 'Ye slip advance wapas milne ka saboot hai.',
    total: 'Wapas diye',
  },
}

const textsOf = (type: string): Texts =>
  textsByType[type] ?? {
    title: labelWalletTxType(type).toUpperCase(),
    subtitle: 'Transaction Slip',
    amount: 'Raqam',
    note: 'Ye slip sambhal kar rakhein.',
    ...paidOut,
  }

/** The slip of a wallet agent's transaction. */
export function walletSlipReceipt(
  shop: Omit<ReceiptShop, 'businessType'>,
  tx: WalletTx,
  { badgeImage, bankNameFor }: WalletSlipOptions,
): ReceiptData {
  const money = (amount: number) => moneyText(shop.currency, amount)
  const isBack = tx.type === 'wasooli' && tx.amount < 0
  const sign = isBack ? -1 : 1
  const amount = sign * tx.amount
  const texts = textsOf(isBack ? 'advanceBack' : tx.type)
  const isOnCredit = tx.udhaar > 0
  const slipNo = `EP-${tx.uid ? tx.uid.slice(-6).toUpperCase() : formatDate(tx.createdAt, 'ddHHmm')}`
  const reference = tx.tid || slipNo
  return receiptData({
    ...receiptHeader({ ...shop, businessType: 'easypaisa' }),
    kind: 'slip',
    title: texts.title,
    subtitle: texts.subtitle,
    billNo: slipNo,
    date: tx.createdAt,
    customerName: tx.customerName,
    customerPhone: tx.phone,
    paymentMethod: tx.accountName,
    badgeImage,
    badgeText: tx.accountName,
    metaRows: metaRows(tx, slipNo, tx.custBank && bankNameFor(tx.custBank)),
    bigAmountLabel: texts.amount,
    bigAmountText: money(amount),
    summaryRows: texts.charges
      ? [
          ['Raqam', money(amount)],
          [texts.charges, money(tx.charges)],
        ]
      : [[texts.total, money(amount)]],
    totalLabel: texts.total.toUpperCase(),
    total: sign * walletTxTotal(tx),
    paidRows: isOnCredit ? [['Abhi diye', money(walletPaidNow(tx))]] : [],
    dueRow: isOnCredit ? ['UDHAAR (BAQI)', money(tx.udhaar)] : undefined,
    blocks: [linesBlock('Zaroori', texts.note)],
    qrData: receiptQrPayload('EP', reference, amount, new Date(tx.createdAt)),
    qrTitle: 'TID sambhal kar rakhein',
    qrCaption: 'TID ke baghair complaint darj nahi hogi.',
    barcodeText: barcodeTextOf(reference),
    stamp: isOnCredit ? 'UDHAAR' : 'SUCCESSFUL',
    settled: !isOnCredit,
    thanks: 'Shukriya! Phir khidmat ka moqa dein',
    urduThanks: 'شکریہ! ہمیں خدمت کا موقع دیں',
  })
}

const metaRows = (tx: WalletTx, slipNo: string, bank: string): MetaRow[] => [
  ['Slip No', `#${slipNo}`],
  ['Tareekh', formatDate(tx.createdAt, receiptDateTime)],
  ['Mobile / A.C', tx.phone],
  ['Naam', tx.customerName, 'offPage'],
  [tx.type === 'buy' ? 'Kis se aaya' : 'Kis mein gaya', bank, 'offPage'],
  ['Account no.', tx.custAcc, 'offPage'],
  ['Account title', tx.custTitle, 'offPage'],
  ['CNIC', maskedCnic(tx.cnic), 'offPage'],
  ['TID', tx.tid, 'offPage'],
  ['Note', tx.note, 'offPage'],
]

/** Enough of an identity card's number to know it again, not enough to use it. */
function maskedCnic(cnic: string): string {
  const digits = digitsOf(cnic)
  return digits.length < 13 ? '' : `${digits.slice(0, 5)}-*******-${digits.slice(12)}`
}

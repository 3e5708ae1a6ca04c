import { formatDate } from '#core/formats/dates.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { openBills } from '#core/khata/openBills.ts'
import { linesBlock, type MetaRow, type ReceiptData, receiptData } from '#core/receipts/receipt.ts'
import { receiptHeader } from '#core/receipts/receiptHeader.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { receiptShop } from '#core/receipts/saleReceipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { printSlipInTurn } from '#documents/print/printReceipts.ts'
import type { Paper } from '#editions/shared/papers/paper.tsx'
import { khataOf, labelWalletTxType, type WalletTx } from '#editions/shared/wallet/walletTx.ts'
import { findBank } from '#kit/icons/banks.ts'
import { currentTheme } from '#kit/theme/currentTheme.ts'
import { bankNameFor } from '../accounts/bankCatalogue.ts'
import { walletBook } from '../book/shopWallet.ts'
import { walletSlipReceipt } from './walletSlipReceipt.ts'
import { walletSlipText } from './walletSlipText.ts'

export const walletShopName = (shop: ShopController): string => shop.prefs.businessName.trim() || 'EasyPaisa Shop'

/** What the customer has paid since, or in advance, is no udhaar on a slip. */
export function txNow(shop: ShopController, tx: WalletTx): WalletTx {
  const { owed, transactions } = walletBook(shop)
  const customer = khataOf(tx)
  if (!isDue(tx.udhaar) || !customer) return tx
  // until all transactions are read, only his balance is sure
  const known = transactions.loaded ? transactions.where('customer', customer) : [tx]
  const open = openBills(owed.get(customer) ?? 0, known, ({ udhaar }) => udhaar)
  return { ...tx, udhaar: open.bills.get(tx.uid)?.left ?? 0 }
}

export function walletSlipPaper(shop: ShopController, tx: WalletTx): Paper {
  const code = findBank(walletBook(shop).accountById(tx.accountId)?.code ?? '')
  const badgeImage = code && `assets/banks/${code}.png`
  return { receipt: walletSlipReceipt(receiptShop(shop), txNow(shop, tx), { badgeImage, bankNameFor }) }
}

export function printWalletSlip(shop: ShopController, tx: WalletTx): Promise<unknown> {
  const { businessName: shopName, currencySymbol: currency, paperSize } = shop.prefs
  const text = walletSlipText(txNow(shop, tx), { shopName, currency, paperSize, bankNameFor })
  return printSlipInTurn(shop, { title: labelWalletTxType(tx.type), text, receipt: walletSlipPaper(shop, tx).receipt })
}

type GivenPart =
  'title' | 'subtitle' | 'tableHeader' | 'tableRows' | 'summaryRows' | 'totalLabel' | 'total' | 'settled' | 'stamp'

interface ReportParts extends Pick<ReceiptData, GivenPart> {
  metaRows: readonly MetaRow[]
  customerName?: string
  customerPhone?: string
  page?: ReceiptData['page']
  notes?: readonly string[]
}

/** The frame of the closing, the ledger and the khata as receipts. */
export function walletReportReceipt(shop: ShopController, { notes = [], ...parts }: ReportParts): ReceiptData {
  const now = Date.now()
  return receiptData({
    ...receiptHeader({ ...receiptShop(shop), name: walletShopName(shop), businessType: 'easypaisa' }),
    kind: 'statement',
    // as in the rows
    currency: currentTheme().currency.trim(),
    billNo: `EP-${formatDate(now, 'MMddHHmm')}`,
    date: now,
    customerName: '',
    customerPhone: '',
    paymentMethod: '',
    ...parts,
    metaRows: [['Banaya', formatDate(now, 'dd MMM yyyy, hh:mm a')], ...parts.metaRows],
    blocks: notes.length > 0 ? [linesBlock('Note', ...notes)] : [],
    qrData: receiptQrPayload('EP', parts.title, parts.total, new Date(now)),
    qrTitle: 'EasyPaisa Shop ka hisaab',
    qrCaption: 'Tallivo',
    barcodeText: '',
    // the shop does not thank itself for its own report
    ...(!parts.customerName && { thanks: '', urduThanks: '' }),
  })
}

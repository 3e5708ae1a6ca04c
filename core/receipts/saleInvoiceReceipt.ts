import { formatDate } from '../formats/dates.ts'
import { exactText, quantityText, rateText } from '../formats/numberText.ts'
import { roundTo3Decimals } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { isPositive } from '../formats/tolerances.ts'
import { type BusinessType, kinds } from '../kinds.ts'
import type { GarmentVariant } from '../products/variants.ts'
import { paperName } from '../sales/billLine.ts'
import { policyLines, readReturnPolicy } from '../sales/returns/returnPolicy.ts'
import type { Sale, SaleItem } from '../sales/sale.ts'
import { exchangedUnitOf } from '../serials/exchangedUnit.ts'
import { hasWarranty, type ImeiRecord, warrantyEnd, warrantyText } from '../serials/imeiRecord.ts'
import {
  barcodeTextOf,
  filledRows,
  type LabelValue,
  linesBlock,
  moneyText,
  type ReceiptBlock,
  type ReceiptData,
  type ReceiptItemLine,
  receiptData,
} from './receipt.ts'
import { customerLines, type ReceiptShop, receiptDateTime, receiptHeader } from './receiptHeader.ts'
import { receiptQrPayload } from './receiptQrPayload.ts'

/** What a receipt shows of a product beside its name. */
export interface ItemNote {
  subText: string
  tags: readonly string[]
}

interface SaleInvoiceInput {
  shop: ReceiptShop
  sale: Sale
  items: readonly SaleItem[]
  /** rows between the discount and the total */
  extraRows?: readonly LabelValue[]
  /** what the customer owed before, and what he owes in all */
  khata?: readonly LabelValue[]
  /** phones or laptops; those of other sales are left out */
  units?: readonly ImeiRecord[]
  noteOf?: (productUid: string) => ItemNote | undefined
  variantOf?: (productUid: string) => Pick<GarmentVariant, 'article' | 'size' | 'color'> | undefined
  remarks?: string
  salesman?: string
  /** what came into the drawer; all that was paid, unless it is given */
  cash?: number
  /** the garment shop's return policy */
  policy?: readonly string[]
}

/** The bill of the general, mobile, computer and garment shops. */
export function saleInvoiceReceipt(input: SaleInvoiceInput): ReceiptData {
  const { shop, sale, items, extraRows = [], khata = [], remarks = '', salesman = '' } = input
  const money = (amount: number) => moneyText(shop.currency, amount, { exact: true })
  const { customerRows, ...customer } = customerLines(sale)
  const isOnCredit = isPositive(sale.balanceDue)
  const payment = billPayment(sale, input)
  const units = sale.uid ? (input.units ?? []).filter((unit) => unit.saleUid === sale.uid) : []
  const hasSerials = kinds[shop.businessType].unitNumber === 'serial'
  const pieces = quantityText(roundTo3Decimals(sumOf(items, (item) => item.quantity)))
  const dues = [...(isOnCredit ? [['UDHAAR (BAQI)', money(sale.balanceDue)] as const] : []), ...khata]
  const stamp = sale.isReturned ? 'RETURNED' : isOnCredit ? 'UDHAAR' : 'PAID'
  return receiptData({
    ...receiptHeader(shop),
    kind: 'invoice',
    ...(units.length === 0 ? saleTexts : hasSerials ? serialSaleTexts : unitSaleTexts),
    billNo: sale.billNumber,
    date: sale.timestamp,
    ...customer,
    paymentMethod: payment.method,
    metaRows: [
      ['Bill No', `#${sale.billNumber}`],
      ['Tareekh', formatDate(sale.timestamp, receiptDateTime)],
      ...customerRows,
      ['Payment', payment.method, 'offPage'],
      ['Salesman', salesman.trim(), 'offPage'],
    ],
    itemHeader: kinds[shop.businessType].hasVariants ? 'Item • Size • Color' : 'Item',
    items: items.map((item) => itemLine(item, input)),
    unitBlocks: units.map((unit) => unitBlock(unit, sale, shop.businessType)),
    summaryRows: [
      ['Kul items', `${items.length} (${pieces} pcs)`],
      ['Sub Total', money(sale.totalAmount)],
      ...(sale.discountAmount > 0 ? [['Discount', `- ${money(sale.discountAmount)}`] as const] : []),
      ...extraRows,
    ],
    totalLabel: 'TOTAL',
    total: sale.grandTotal,
    exact: true,
    paidRows: [...paidRows(sale, payment, money), ...dues.slice(0, -1)],
    dueRow: dues.at(-1),
    blocks: [
      ...(remarks.trim() ? [linesBlock('Note', remarks.trim())] : []),
      policyBlock(shop.businessType, input.policy),
    ],
    qrData: receiptQrPayload('BILL', sale.billNumber, sale.grandTotal, new Date(sale.timestamp)),
    barcodeText: barcodeTextOf(sale.billNumber),
    returned: sale.isReturned,
    stamp,
    settled: stamp === 'PAID',
  })
}

const saleTexts = {
  title: 'SALE INVOICE',
  subtitle: 'Cash Memo',
  qrTitle: 'Bill check karein',
  qrCaption: 'QR scan karein ya counter par bill number batayein.',
}

const unitSaleTexts = {
  title: 'MOBILE SALE',
  subtitle: 'Sale Invoice • Warranty Card',
  qrTitle: 'IMEI / warranty',
  qrCaption: 'Warranty claim ke liye ye bill zaroor sath layein.',
}

const serialSaleTexts: typeof saleTexts = { ...unitSaleTexts, title: saleTexts.title, qrTitle: 'Serial / warranty' }

function itemLine(item: SaleItem, { shop, variantOf, noteOf }: SaleInvoiceInput): ReceiptItemLine {
  const variant = item.productUid ? variantOf?.(item.productUid) : undefined
  const note = item.productUid ? noteOf?.(item.productUid) : undefined
  const facts = variant ? [variant.size, variant.color, variant.article].filter(Boolean) : []
  return {
    name: paperName(shop, item),
    qtyText: quantityText(item.quantity),
    rateText: rateText(item.salePrice),
    amountText: exactText(item.totalPrice),
    tags: [...facts, ...(note?.tags ?? [])],
    subText: note?.subText ?? '',
  }
}

function unitBlock(unit: ImeiRecord, sale: Sale, businessType: BusinessType): ReceiptBlock {
  const [caption, first, second] =
    kinds[businessType].unitNumber === 'serial' ? ['Serial #', 'Serial #', 'Serial 2'] : ['IMEI', 'IMEI 1', 'IMEI 2']
  // A unit kept in an exchange was sold before its new bill, and its warranty runs from then.
  const end = warrantyEnd({ ...unit, soldAt: unit.soldAt || sale.timestamp })
  return {
    title: `${caption} • ${unit.model}`,
    lines: [],
    pairs: [
      [first, unit.imei],
      ...filledRows([[second, unit.imei2]]),
      ...(hasWarranty(unit)
        ? ([
            ['Warranty', warrantyText(unit)],
            ['Khatam', formatDate(end, 'dd/MM/yyyy')],
          ] as const)
        : []),
    ],
  }
}

export interface BillPayment {
  /** none where a credit note or an account has paid all of it, as the rows above the total say */
  method: string
  /** the phone that was given as a part of the price */
  phone?: readonly [name: string, value: number]
  /** what was handed over, with the change */
  cash: number
}

/** How a bill was paid. Only money that was handed over is called cash. */
export function billPayment(sale: Sale, { cash, units = [] }: Pick<SaleInvoiceInput, 'cash' | 'units'>): BillPayment {
  const exchanged = exchangedUnitOf(units, sale)
  const value = exchanged?.paidCash ?? 0
  const inDrawer = cash ?? sale.amountPaid
  const isWithoutCash = cash === 0 && sale.paymentMethod === 'Cash' && isPositive(sale.amountPaid)
  const isCash = inDrawer > value && sale.paymentMethod !== 'Exchange'
  return {
    method: isWithoutCash ? '' : sale.paymentMethod,
    phone: exchanged && [`Exchange: ${exchanged.model} (${exchanged.imei})`, value],
    cash: isCash ? (sale.cashReceived > 0 ? sale.cashReceived : inDrawer) - value : 0,
  }
}

function paidRows(sale: Sale, { phone, cash }: BillPayment, money: (amount: number) => string): LabelValue[] {
  const [name, value] = phone ?? ['', 0]
  const exchanged: LabelValue[] = phone ? [[name, money(value)]] : []
  // on udhaar or in installments, also when all of it has been paid since
  const isPart = isPositive(sale.balanceDue) || !/^cash/i.test(sale.paymentMethod)
  if (cash === 0 || isPart) return [...exchanged, ['Paid', money(sale.amountPaid - value)]]
  const given = ['Cash mila', money(cash)] as const
  return sale.changeGiven > 0
    ? [...exchanged, given, ['Wapsi (Change)', money(sale.changeGiven)]]
    : [...exchanged, given]
}

function policyBlock(businessType: BusinessType, policy: readonly string[] | undefined): ReceiptBlock {
  const { hasReturnPolicy, warrantyPolicy } = kinds[businessType]
  if (hasReturnPolicy) {
    return linesBlock('Exchange policy', ...(policy?.length ? policy : policyLines(readReturnPolicy())))
  }
  if (warrantyPolicy) return linesBlock('Warranty policy', ...warrantyPolicy)
  return linesBlock(
    'Zaroori',
    'Wapsi ya tabdeeli ke liye bill sath layein.',
    'Saman aur raqam counter par check kar lein.',
  )
}

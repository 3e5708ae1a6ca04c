import type { ComponentType } from 'react'
import { amountText, exactText } from '../formats/numberText.ts'
import { halfRupee, showsAsZero } from '../formats/tolerances.ts'
import { type BusinessType, kinds } from '../kinds.ts'

/** What a printed or shared document is: sale bills and quotations, wallet slips, payment receipts, statements. */
type ReceiptKind = 'invoice' | 'slip' | 'receipt' | 'statement'

/** The renderings of a receipt: colour picture, slips for 58 mm and 80 mm paper, A4 page. */
export type ReceiptStyle = 'digital' | 'thermal58' | 'thermal80' | 'a4'

export type LabelValue = readonly [label: string, value: string]

/** What a document tells of itself and of its customer. The A4 page has an `offPage` row in another place, or not at all. */
export type MetaRow = readonly [label: string, value: string, offPage?: 'offPage']

export interface ReceiptItemLine {
  readonly name: string
  readonly qtyText: string
  /** without the currency, like the amount */
  readonly rateText: string
  readonly amountText: string
  /** short words beside the item: size, colour, an MRP */
  readonly tags: readonly string[]
  /** a second line under the name, such as the Urdu name */
  readonly subText: string
}

export interface ReceiptBlock {
  readonly title: string
  readonly lines: readonly string[]
  readonly pairs: readonly LabelValue[]
}

/** Everything that any design draws of any document, with the texts as they are shown. */
export interface ReceiptData {
  readonly kind: ReceiptKind
  readonly businessType: BusinessType
  readonly shopName: string
  readonly tagline: string
  readonly address: string
  readonly phone: string
  readonly title: string
  readonly subtitle: string
  readonly billNo: string
  /** milliseconds */
  readonly date: number
  readonly customerName: string
  /** may hold several lines */
  readonly customerPhone: string
  readonly paymentMethod: string
  /** the address of a small picture beside `badgeText`: a bank's or wallet's logo */
  readonly badgeImage?: string
  readonly badgeText: string
  readonly metaRows: readonly LabelValue[]
  /** those of them that the A4 page lists */
  readonly pageRows: readonly LabelValue[]
  readonly itemHeader: string
  readonly items: readonly ReceiptItemLine[]
  /** one per sold unit with IMEI or serial numbers */
  readonly unitBlocks: readonly ReceiptBlock[]
  readonly bigAmountLabel: string
  /** an amount drawn large; empty leaves the section out */
  readonly bigAmountText: string
  /** above the total box */
  readonly summaryRows: readonly LabelValue[]
  readonly totalLabel: string
  readonly total: number
  /** the total has its paisa, as the lines above it */
  readonly exact?: boolean
  /** stands in place of the formatted total when not empty */
  readonly totalTextOverride: string
  readonly currency: string
  /** under the total box */
  readonly paidRows: readonly LabelValue[]
  readonly dueRow?: LabelValue
  readonly blocks: readonly ReceiptBlock[]
  readonly qrData: string
  readonly qrTitle: string
  readonly qrCaption: string
  readonly barcodeText: string
  readonly urduThanks: string
  readonly thanks: string
  readonly returned: boolean
  /** the status word: PAID, UDHAAR, RETURNED */
  readonly stamp: string
  /** nothing remains to be paid */
  readonly settled: boolean
  /** captions of a table of its own, which the A4 page draws in place of the items */
  readonly tableHeader: readonly string[]
  readonly tableRows: readonly (readonly string[])[]
  /** the document's own logo as a data URL; else the shop's, else the business kind's picture */
  readonly logo?: string
  readonly copyLabel: string
  /** challans and kitchen papers: no rates, no amounts */
  readonly qtyOnly: boolean
  /** Papers that are neither bill, slip nor khata: their page bears their own title and asks for no money. */
  readonly page?: 'report' | 'quotation' | 'challan' | 'warranty' | 'document'
  /** a special design; `zv3` is the air-ticket voucher */
  readonly templateId: string
  /** draws the colour picture and the A4 page in place of the usual designs */
  readonly design?: ComponentType<{ receipt: ReceiptData; width: number }>
  /** the user of a kind that speaks English has chosen Roman Urdu */
  readonly inUrdu?: boolean
  readonly terms: string
}

/** The stamp of a bill that was cancelled, whose `returned` is set. */
export const cancelledStamp = 'CANCEL'

/** What stands across a paper that no longer counts. */
export const voidMark = ({ returned, stamp }: ReceiptData): string =>
  !returned ? '' : stamp === cancelledStamp ? stamp : 'RETURNED / WAPAS'

export const usualThanks = 'Shukriya! Phir tashreef layein'

const defaults = {
  badgeText: '',
  itemHeader: 'Item',
  items: [],
  unitBlocks: [],
  bigAmountLabel: '',
  bigAmountText: '',
  totalTextOverride: '',
  paidRows: [],
  blocks: [],
  urduThanks: 'شکریہ! دوبارہ تشریف لائیں',
  thanks: usualThanks,
  returned: false,
  tableHeader: [],
  tableRows: [],
  copyLabel: '',
  qtyOnly: false,
  templateId: '',
  terms: '',
} satisfies Partial<ReceiptData>

type Optional = keyof typeof defaults

type Given = Omit<ReceiptData, Optional | 'metaRows' | 'pageRows'> &
  Partial<Pick<ReceiptData, Optional>> & { metaRows: readonly MetaRow[] }

/** A receipt from what its builder sets; the rest takes its defaults. */
export const receiptData = ({ metaRows, ...values }: Given): ReceiptData => ({
  ...defaults,
  ...values,
  metaRows: filledRows(metaRows),
  pageRows: filledRows(metaRows.filter(([, , offPage]) => !offPage)),
})

/** An amount as receipts show it: the currency and whole rupees, "PKR 1,250"; an exact one with its paisa, as on a bill, which has to add up. */
export const moneyText = (currency: string, amount: number, { exact = false } = {}): string =>
  `${currency} ${exact ? exactText(amount) : amountText(amount)}`

/** On a khata's statement of past days: what is owed today, where that is another amount than at their end. */
export const balanceToday = (currency: string, atEnd: number, today: number, { exact = false } = {}): LabelValue[] =>
  showsAsZero(today - atEnd)
    ? []
    : [[today <= -halfRupee ? 'Aaj ka advance' : 'Aaj ka baqi', moneyText(currency, Math.abs(today), { exact })]]

export const totalText = (receipt: ReceiptData): string =>
  receipt.totalTextOverride || moneyText(receipt.currency, receipt.total, receipt)

/** The beginning of the file name under which a receipt is shared: "invoice_A1B-00012". */
export function fileStem(receipt: ReceiptData): string {
  const firstWord = receipt.title.trim().split(/\s+/)[0].toLowerCase()
  const titleWord = kinds[receipt.businessType].titleInFileName ? firstWord.replace(/[^a-z0-9]/g, '') : ''
  return `${titleWord || receipt.kind}_${receipt.billNo.replace(/[^A-Za-z0-9_-]/g, '')}`
}

/** Whether the texts around a receipt (choice of style, message) are in English instead of Roman Urdu. */
export const speaksEnglish = (receipt: ReceiptData): boolean =>
  kinds[receipt.businessType].speaksEnglish && !receipt.inUrdu

/** The same document marked as one of its copies, with what only that copy shows. */
export const withCopyLabel = (
  receipt: ReceiptData,
  copyLabel: string,
  extraBlocks: readonly ReceiptBlock[] = [],
): ReceiptData => ({ ...receipt, copyLabel, blocks: [...receipt.blocks, ...extraBlocks] })

/** A block of bullet lines. */
export const linesBlock = (title: string, ...lines: string[]): ReceiptBlock => ({ title, lines, pairs: [] })

/** What a Code 128 barcode prints well and a scanner types back. */
export const barcodeTextOf = (number: string): string => number.replace(/[^A-Za-z0-9-]/g, '')

/** Rows whose value is not empty. */
export const filledRows = (rows: readonly MetaRow[]): LabelValue[] =>
  rows.flatMap(([label, value]) => (value === '' ? [] : [[label, value]]))

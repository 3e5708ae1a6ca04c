/*
 * Turns the agency's records into the two forms its papers need: a ReceiptData drawn by the
 * voucher design, and plain text for a slip printer. The document builders pass their own values
 * to agencyReceiptData, which adds the company's details and the defaults, while
 * listPictureReceipt first cuts a report down to a size that fits a picture. Small helpers drop
 * empty rows and give the thermal paper its extra blocks. The texts are picked when a function is
 * called, so they follow the language of that moment.
 */
import { formatDate } from '#core/formats/dates.ts'
import { present } from '#core/formats/present.ts'
import { roundRupees } from '#core/formats/rounding.ts'
import { isEnglish, say } from '#core/formats/say.ts'
import {
  barcodeTextOf,
  type LabelValue,
  linesBlock,
  type ReceiptBlock,
  type ReceiptData,
  receiptData,
} from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { centredLines, pairLines } from '#documents/print/slipText.ts'
import { cellText, type Report } from '#kit/data/report.ts'
import { currentTheme } from '#kit/theme/currentTheme.ts'
import { companyOf } from '../agency.ts'
import { AirTicketVoucherDesign } from './AirTicketVoucherDesign.tsx'

/**
 * The picked fields have no default below and must be given; the rest may be left out.
 */
type Values = Pick<ReceiptData, 'title' | 'billNo' | 'totalLabel' | 'total' | 'settled'> &
  Partial<ReceiptData> & { notes?: readonly string[] }

/** A document of the agency as a receipt, drawn as the travel voucher. */
export function agencyReceiptData(shop: ShopController, { notes = [], ...values }: Values): ReceiptData {
  // These three are read out for the barcode and the QR text, but stay in values and reach the
  // receipt from there.
  const { title, billNo, total } = values
  const { businessType, shopName, tagline, address, phone } = companyOf(shop)
  // The order matters: values is spread last, so a caller's field replaces the default, and a
  // field passed as undefined would replace it too. A caller who passes blocks loses the block
  // made from notes.
  return receiptData({
    ...{ businessType, shopName, tagline, address, phone },
    kind: 'invoice',
    page: 'document',
    templateId: 'zv3',
    design: AirTicketVoucherDesign,
    inUrdu: !isEnglish(),
    currency: currentTheme().currency.trim(),
    date: Date.now(),
    subtitle: '',
    customerName: '',
    customerPhone: '',
    paymentMethod: '',
    stamp: '',
    metaRows: [],
    summaryRows: [],
    blocks: notes.length > 0 ? [linesBlock('Note', ...notes)] : [],
    barcodeText: barcodeTextOf(billNo),
    qrData: `TALLIVO|ZV|${title}|${billNo}|${roundRupees(total)}`,
    qrTitle: 'Tallivo',
    qrCaption: 'Airvane',
    ...(isEnglish() && { thanks: 'Thank you! Have a safe journey.', urduThanks: '' }),
    ...values,
  })
}

type Table = Partial<Pick<ReceiptData, 'tableHeader' | 'tableRows'>>

/**
 * The party and a small table on thermal paper; the voucher has places of its own for them. A row becomes one line, under
 * the heading of the last column but one, which says what the row is about.
 */
export const slipBlocks = (party: string, { tableHeader = [], tableRows = [] }: Table = {}): ReceiptBlock[] =>
  present(
    party && linesBlock('Party', party),
    tableHeader.length > 1 && linesBlock(tableHeader.at(-2)!, ...tableRows.map((row) => present(...row).join(' '))),
  )

/** Label and value in pairs, without those whose condition fails or whose value is empty. */
export const pairs = (...rows: (readonly [string, string | undefined] | false)[]): LabelValue[] =>
  rows.filter((row): row is LabelValue => !!row && !!row[1])

/**
 * The note in listPictureReceipt has this number written out in both languages, so the two must
 * change together.
 */
const mostRows = 80

/** The beginning of a list as a voucher. `pictured` names its columns; else it shows the first five and the last. */
export function listPictureReceipt(
  shop: ShopController,
  { title, subtitle = '', sections, summary = [] }: Report,
  pictured?: readonly string[],
): ReceiptData {
  // The first section with rows is pictured; if all are empty, the first one still gives the
  // headings. A report needs at least one section.
  const table = sections.find(({ rows }) => rows.length > 0) ?? sections[0]
  const { headers, rows } = table
  // Collects the positions of the chosen columns, as flatMap drops the empty arrays. The ?? lets a
  // false from includes stand, and turns to the default only when pictured is missing: of 8
  // headings, positions 0 to 4 and 7 remain.
  const columns = headers.flatMap((heading, at) =>
    (pictured?.includes(heading) ?? (at < 5 || at === headers.length - 1)) ? at : [],
  )
  // The last summary row becomes the big total, with its text as the override. Without a summary,
  // the number of rows stands there.
  const [totalLabel, totalTextOverride] = summary.at(-1) ?? ['Entries', String(rows.length)]
  // With 7 summary rows, the first 4 go to metaRows, the next 2 to summaryRows and the last is the
  // total. With 4 or fewer, the last one also appears among metaRows. The bill number is the first
  // word of the title, so 'Day Book' gives 'DAY'.
  return agencyReceiptData(shop, {
    ...{ title, subtitle, totalLabel, totalTextOverride },
    billNo: title.split(' ')[0].toUpperCase(),
    settled: true,
    total: 0,
    metaRows: summary.slice(0, 4),
    summaryRows: summary.slice(4, -1),
    tableHeader: columns.map((at) => headers[at]),
    tableRows: rows.slice(0, mostRows).map((row) => columns.map((at) => cellText(table, row, at))),
    notes: present(
      rows.length > mostRows &&
        say('First 80 entries • full list in PDF / Excel', 'Pehli 80 entries • poori list PDF / Excel mein'),
    ),
  })
}

export interface Slip {
  title: string
  rows: readonly LabelValue[]
  footer?: string
}

/** The slip for a printer that prints no pictures. */
export function agencySlipText(shop: ShopController, { title, rows, footer }: Slip): string {
  const { shopName, licence, phone } = companyOf(shop)
  // Characters in one line of the paper. Centring, pairs and the dashed rule all use it, so they
  // end at the same edge.
  const width = shop.prefs.paperSize.startsWith('58') ? 32 : 42
  const middle = (...lines: (string | undefined)[]) => present(...lines).flatMap((line) => centredLines(line, width))
  // Four parts give three dashed rules between them. The '' at the end makes the slip close with a
  // line break.
  const parts = [
    middle(shopName, licence && `Licence ${licence}`, phone),
    middle(title),
    rows.flatMap(([label, value]) => pairLines(label, value, width)),
    [...middle(footer, formatDate(Date.now(), 'd MMM yyyy h:mm a'), 'Tallivo'), ''],
  ]
  return parts.map((lines) => lines.join('\n')).join(`\n${'-'.repeat(width)}\n`)
}

/**
 * A function and not a constant, so that say is asked at each call and a change of language takes
 * effect.
 */
export const ticketTerms = (): string =>
  say(
    "Refunds, date changes and no-shows follow the airline's fare rules. Please check names, dates and flights now. The passenger is responsible for passport, visa and health documents. Report at the airport 4 hours before an international flight and 2 hours before a domestic one.",
    'Refund, date change aur no-show par airline ke rules lagte hain. Naam, tareekh aur flight abhi check kar lein. Passport, visa aur health documents passenger ki zimmedari hain. International flight se 4 ghante aur domestic se 2 ghante pehle airport pohanchein.',
  )

export const eTicketNote = (): string =>
  say(
    'This is not a boarding pass. Carry your e-ticket and original passport / CNIC to check-in.',
    'Yeh boarding pass nahi hai. Check-in par e-ticket aur asli passport / CNIC saath layein.',
  )

export const travelThanks = (): string => say('Thank you for travelling with us!', 'Hamare sath safar ka shukriya!')

/**
 * The voucher design's Foot has the same words written out, so a change here doesn't reach it.
 */
export const softwareCredit = 'Software: Tallivo Airvane'

/*
 * Puts a quotation into two forms for the customer: the data of a printable receipt and the text
 * of a WhatsApp message. Both take the shop's details from letterhead, the total from billNet and
 * the last valid day from validTill, so paper and message quote the same figure and term.
 */
import { formatDate } from '#core/formats/dates.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted, joinInOrder } from '#core/formats/texts.ts'
import { filledRows, linesBlock, moneyText, type ReceiptData, receiptData } from '#core/receipts/receipt.ts'
import { receiptQrPayload } from '#core/receipts/receiptQrPayload.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { letterhead, type TradeStore } from '../BooksStore.ts'
import { billNet, lineAmount, subtotalOf } from '../bills/bill.ts'
import { partyKindOf } from '../items/rates.ts'
import { customerName } from '../parties/balances.ts'
import { type BooksQuotation, quotationNumberText, quotationStatus, validTill } from '../quotations/quotation.ts'
import { type BillLayout, partyContact, receiptLine } from './billPaper.ts'

export function booksQuotationReceipt(books: TradeStore, quotation: BooksQuotation, layout: BillLayout): ReceiptData {
  const { words, prefix } = books.kind
  const { date, site, lines, disc, discPct, delivery, note, validDays } = quotation
  const head = letterhead(books)
  const money = (amount: number) => moneyText(head.currency, amount)
  const number = quotationNumberText(quotation)
  const lastDay = formatDate(validTill(quotation), 'd MMM yyyy')
  const status = quotationStatus(quotation)
  // The customer's present record wins, so a renamed customer appears under the new name. custName
  // stands in only when the record is gone.
  const customer = books.customers.get(quotation.cust)?.name ?? quotation.custName
  // quoteNote is a template: every {date} in it becomes the last valid day. Both texts are
  // trimmed, so one made of blanks alone ends up empty.
  const notes = filledRows([
    ['Note', books.settings.quoteNote.replaceAll('{date}', lastDay).trim()],
    ['Kaam', note.trim()],
  ])
  // The total comes from billNet and is not added up from the summary rows, and the QR code
  // carries that same amount. A discPct of 5 titles its row "Discount 5%", while 0 leaves plain
  // "Discount". The status picks the stamp, and of the three only an expired quotation is not
  // settled.
  return receiptData({
    ...head,
    kind: 'statement',
    title: 'QUOTATION',
    page: 'quotation',
    subtitle: 'Maal ka andaza',
    billNo: number,
    barcodeText: number,
    date,
    customerName: customer || 'Customer',
    customerPhone: partyContact(books, quotation),
    paymentMethod: '',
    metaRows: [
      ['Quotation #', number],
      ['Tareekh', formatDate(date, 'dd/MM/yyyy')],
      ['Pakka tak', lastDay],
      [words.site, site, 'offPage'],
      ['Rate', partyKindOf(books.kind, quotation.rate).label, 'offPage'],
      ['Customer', customer, 'offPage'],
    ],
    itemHeader: words.item,
    items: lines.map((line) => receiptLine(line, layout.lineNote(line))),
    summaryRows: filledRows([
      [`${lines.length} ${words.items.toLowerCase()}`, money(subtotalOf(quotation))],
      [discPct > 0 ? `Discount ${quantityText(discPct)}%` : 'Discount', disc > 0 ? `- ${money(disc)}` : ''],
      [words.freight, delivery > 0 ? money(delivery) : ''],
    ]),
    totalLabel: 'KUL ANDAZA',
    total: billNet(quotation),
    blocks: notes.map(([title, text]) => linesBlock(title, text)),
    qrData: receiptQrPayload(`${prefix.toUpperCase()}Q`, number, billNet(quotation)),
    qrTitle: 'Quotation',
    qrCaption: 'Order ke liye shop par rabta karein.',
    stamp: { converted: 'BILL BAN GAYA', expired: 'PURANI', open: `${validDays} DIN VALID` }[status],
    settled: status !== 'expired',
  })
}

export function booksQuotationWhatsAppText(books: TradeStore, quotation: BooksQuotation): string {
  const { shopName, phone, currency } = letterhead(books)
  const { words } = books.kind
  const { site, lines, disc, delivery } = quotation
  const money = (amount: number) => moneyText(currency, amount)
  // Discount and freight are spread from arrays, so an amount of 0 adds no line at all. The ''
  // entries are different: each makes a wanted blank line. WhatsApp shows text between asterisks
  // in bold.
  return [
    `*${shopName}*`,
    `Quotation ${quotationNumberText(quotation)} • ${dateText(quotation.date)}`,
    dotted(customerName(books, quotation.cust), site && `${words.site}: ${site}`),
    '',
    ...lines.map((line) => `• ${line.name} — ${quantityText(line.qty, line.unit)} = ${money(lineAmount(line))}`),
    '',
    ...(disc > 0 ? [`Discount: - ${money(disc)}`] : []),
    ...(delivery > 0 ? [`${words.freight}: ${money(delivery)}`] : []),
    `*Kul andaza: ${money(billNet(quotation))}*`,
    `Rate ${formatDate(validTill(quotation), 'd MMM')} tak pakka.`,
    ...['', joinInOrder([shopName, phone], ' '), ''],
  ].join('\n')
}

import { formatDate } from '../formats/dates.ts'
import { type CreditNote, creditNoteRemaining } from '../sales/returns/creditNote.ts'
import { barcodeTextOf, linesBlock, moneyText, type ReceiptData, receiptData } from './receipt.ts'
import { type ReceiptShop, receiptHeader } from './receiptHeader.ts'

/** A credit note for its customer, with its code for the counter's scanner. */
export function creditNoteReceipt(shop: ReceiptShop, note: CreditNote): ReceiptData {
  const left = creditNoteRemaining(note)
  return receiptData({
    ...receiptHeader(shop),
    kind: 'receipt',
    title: 'CREDIT NOTE',
    subtitle: note.code,
    billNo: note.code,
    date: note.createdAt,
    customerName: note.customer,
    customerPhone: note.phone,
    paymentMethod: '',
    metaRows: [
      ['Code', note.code],
      ['Tareekh', formatDate(note.createdAt, 'dd MMM yyyy')],
      ['Customer', note.customer],
      ['Bill', note.fromBill && `#${note.fromBill}`],
    ],
    summaryRows: [['Raqam', moneyText(shop.currency, note.amount, { exact: true })]],
    totalLabel: 'BAQI',
    total: left,
    totalTextOverride: moneyText(shop.currency, left, { exact: true }),
    blocks: [linesBlock('Zaroori', 'Agli khareedari par yeh code counter par batayein.')],
    qrData: note.code,
    qrTitle: 'Credit note',
    qrCaption: 'Counter par code batayein ya scan karein.',
    barcodeText: barcodeTextOf(note.code),
    stamp: left > 0 ? 'BAQI' : 'ISTEMAL HO GAYA',
    settled: left <= 0,
  })
}

import { formatDate } from '../../formats/dates.ts'
import { moneyText } from '../../receipts/receipt.ts'
import { type CreditNote, creditNoteRemaining } from './creditNote.ts'

/** A credit note as a message to its customer. */
export function creditNoteText(shopName: string, currency: string, note: CreditNote): string {
  const money = (amount: number) => moneyText(currency, amount, { exact: true })
  const left = note.uses.length > 0 ? ` • Baqi: ${money(creditNoteRemaining(note))}` : ''
  return [
    shopName || 'Tallivo',
    `CREDIT NOTE: ${note.code}`,
    `Raqam: ${money(note.amount)}${left}`,
    note.customer && `Customer: ${note.customer}`,
    note.fromBill && `Bill: #${note.fromBill}`,
    `Tareekh: ${formatDate(note.createdAt, 'dd MMM yyyy')}`,
    'Agli khareedari par yeh code counter par batayein.',
  ]
    .filter(Boolean)
    .join('\n')
}

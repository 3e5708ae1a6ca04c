import { amountText } from './amountText.ts'
import { type CreditNote, creditNoteRemaining } from './creditNote.ts'
import { formatDate } from './formatDate.ts'

/** A credit note as a message to its customer. */
export function creditNoteText(shopName: string, note: CreditNote): string {
  const left = note.uses.length > 0 ? ` • Baqi: Rs ${amountText(creditNoteRemaining(note))}` : ''
  return [
    shopName || 'Tallivo',
    `CREDIT NOTE: ${note.code}`,
    `Raqam: Rs ${amountText(note.amount)}${left}`,
    note.customer && `Customer: ${note.customer}`,
    note.fromBill && `Bill: #${note.fromBill}`,
    `Tareekh: ${formatDate(note.createdAt, 'dd MMM yyyy')}`,
    'Agli khareedari par yeh code counter par batayein.',
  ]
    .filter(Boolean)
    .join('\n')
}

import { type CreditNote, creditNoteCode, creditNotes } from '../records/creditNote.ts'
import { roundMoney } from '../records/rounding.ts'
import { isWalkInName } from '../records/sale.ts'
import { liveDoc, upsertDoc } from './documents.ts'
import type { Tx } from './Tx.ts'

type NewNote = Pick<CreditNote, 'amount' | 'cashPart' | 'customer' | 'fromBill' | 'phone'>

/** Gives a customer a credit note with a code that no other note has. */
export function createCreditNote(tx: Tx, note: NewNote): CreditNote {
  let at = tx.now
  while (tx.getDoc('offers', `cn_${at}`)) at++
  const uid = `cn_${at}`
  const values = {
    kind: 'credit_note' as const,
    code: freeCode(tx),
    customer: isWalkInName(note.customer) ? '' : note.customer.trim(),
    phone: note.phone.trim(),
    amount: roundMoney(note.amount),
    fromBill: note.fromBill,
    createdAt: tx.now,
    cashPart: roundMoney(note.cashPart),
    uses: [],
  }
  upsertDoc(tx, creditNotes.write(values, uid))
  return liveDoc(tx, creditNotes, uid)!
}

function freeCode(tx: Tx): string {
  const taken = new Set(tx.listDocs('offers', 'cn_').map((doc) => doc.data.code))
  let number = tx.now % 1_000_000
  while (taken.has(creditNoteCode(number))) number = (number + 7) % 1_000_000
  return creditNoteCode(number)
}

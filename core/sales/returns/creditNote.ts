import { type DocOf, docFamily, newestFirst } from '../../database/documents/docFamily.ts'
import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import { integer, listOf, looseDecimal, oneOf, text } from '../../database/field.ts'
import type { Tx } from '../../database/Tx.ts'
import { seriesText } from '../../formats/numberText.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { isPositive } from '../../formats/tolerances.ts'
import type { ShopController } from '../../shop/ShopController.ts'
import { isWalkInName } from '../sale.ts'

/** A voucher given at an exchange instead of cash, spent on later bills by telling its code. */
export const creditNotes = docFamily(
  'offers',
  'cn_',
  {
    kind: oneOf('credit_note'),
    code: text(),
    customer: text(),
    phone: text(),
    amount: looseDecimal(),
    fromBill: text(),
    createdAt: integer(),
    /** the part of the amount that the customer had paid in money */
    cashPart: looseDecimal(),
    uses: listOf({ bill: text(), amount: looseDecimal(), at: integer() }),
  },
  { order: newestFirst('createdAt') },
)

export type CreditNote = DocOf<typeof creditNotes>

export const creditNoteRemaining = ({ amount, uses }: Pick<CreditNote, 'amount' | 'uses'>): number =>
  roundMoney(uses.reduce((left, use) => left - use.amount, amount))

export const isOpenCreditNote = (note: Pick<CreditNote, 'amount' | 'uses'>): boolean =>
  isPositive(creditNoteRemaining(note))

/** "CN-004217" from 4217. */
export const creditNoteCode = (number: number): string => seriesText('CN-', number, 6)

/** The code that a typed text means: letter case, blanks, the dash, the letters and leading zeros may be left out. */
export function readCreditNoteCode(typed: string): string {
  const digits = /^(?:CN)?(\d{1,6})$/.exec(typed.toUpperCase().replace(/[\s-]/g, ''))?.[1]
  return digits ? creditNoteCode(Number(digits)) : typed.trim()
}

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

/** The shop's credit notes, newest first. */
export const creditNotesOf = (shop: ShopController): readonly CreditNote[] => shop.docs.of(creditNotes).rows

/** The note that a customer names by its code. */
export function findCreditNoteByCode(shop: ShopController, typed: string): CreditNote | undefined {
  const code = readCreditNoteCode(typed)
  return code ? shop.docs.of(creditNotes).where('code', code)[0] : undefined
}

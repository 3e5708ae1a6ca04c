import { type DocOf, docFamily } from './docFamily.ts'
import { integer, listOf, looseDecimal, oneOf, text } from './field.ts'
import { roundMoney } from './rounding.ts'

/** A voucher given at an exchange instead of cash, spent on later bills by telling its code. */
export const creditNotes = docFamily('offers', 'cn_', {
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
})

export type CreditNote = DocOf<typeof creditNotes>

export const creditNoteRemaining = ({ amount, uses }: Pick<CreditNote, 'amount' | 'uses'>): number =>
  roundMoney(uses.reduce((left, use) => left - use.amount, amount))

export const isOpenCreditNote = (note: Pick<CreditNote, 'amount' | 'uses'>): boolean =>
  creditNoteRemaining(note) > 0.009

/** "CN-004217" from 4217. */
export const creditNoteCode = (number: number): string => `CN-${String(number).padStart(6, '0')}`

/** The code that a typed text means: letter case, blanks, the dash, the letters and leading zeros may be left out. */
export function readCreditNoteCode(typed: string): string {
  const digits = /^(?:CN)?(\d{1,6})$/.exec(typed.toUpperCase().replace(/[\s-]/g, ''))?.[1]
  return digits ? creditNoteCode(Number(digits)) : typed.trim()
}

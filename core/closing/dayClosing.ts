import { type DocOf, docFamily } from '../database/documents/docFamily.ts'
import { flag, looseDecimal, oneOf, text } from '../database/field.ts'
import { roundMoney } from '../formats/rounding.ts'

/** The cash counted in the drawer at the end of a day: one document per day. */
export const dayClosings = docFamily('offers', 'dc_', {
  k: oneOf('dclose'),
  opening: looseDecimal(),
  counted: looseDecimal(),
  /** taken out of the drawer afterwards, to the bank or home */
  deposit: looseDecimal(),
  closed: flag(),
  note: text(),
  at: looseDecimal(),
})

export type DayClosing = DocOf<typeof dayClosings>

export const dayClosingUid = (day: string): string => `dc_${day}`

/**
 * The cash a day begins with: what a closed day was closed with, else what was counted and left in
 * the drawer on the last closed day before it.
 */
export function openingCash(closings: readonly DayClosing[], day: string): number {
  const uid = dayClosingUid(day)
  const closed = closings.filter((closing) => closing.closed && closing.uid <= uid)
  const last = closed.reduce<DayClosing | undefined>((a, b) => (a && a.uid > b.uid ? a : b), undefined)
  if (!last) return 0
  return last.uid === uid ? last.opening : roundMoney(last.counted - last.deposit)
}

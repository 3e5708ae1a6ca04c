import { type DocOf, docFamily } from '../database/documents/docFamily.ts'
import { liveDoc } from '../database/documents/documents.ts'
import { changeDoc } from '../database/documents/familyDocs.ts'
import { flag, looseDecimal, oneOf, text } from '../database/field.ts'
import type { Tx } from '../database/Tx.ts'
import { dayKey } from '../formats/dates.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Closing } from './drawer.ts'
import type { DayCount } from './lateCash.ts'

/** The cash counted in the drawer at the end of a day: one document per day. */
export const dayClosings = docFamily('offers', 'dc_', {
  k: oneOf('dclose'),
  opening: looseDecimal(),
  counted: looseDecimal(),
  /** what was too much, and is not explained yet; below 0 it was missing */
  diff: looseDecimal(),
  /** taken out of the drawer afterwards, to the bank or home */
  deposit: looseDecimal(),
  closed: flag(),
  note: text(),
  at: looseDecimal(),
})

export type DayClosing = DocOf<typeof dayClosings>

export const dayClosingUid = (day: string): string => dayClosings.prefix + day

export function storeCount(tx: Tx, at: number): DayCount | undefined {
  const closing = liveDoc(tx, dayClosings, dayClosingUid(dayKey(at)))
  if (!closing?.closed) return undefined
  const { uid, diff: difference } = closing
  return {
    at: closing.at,
    difference,
    explain: (found) => changeDoc(tx, dayClosings, uid, { diff: difference - found }),
  }
}

/** The closed days of the general store. */
export const storeClosings = (shop: ShopController): (Closing & DayClosing)[] =>
  shop.docs
    .of(dayClosings)
    .rows.filter((closing) => closing.closed)
    .map((closing) => ({ ...closing, day: closing.uid.slice(dayClosings.prefix.length) }))

import { type DocOf, docFamily } from '../database/documents/docFamily.ts'
import { flag, looseDecimal, oneOf, text } from '../database/field.ts'
import type { ShopController } from '../shop/ShopController.ts'
import type { Closing } from './drawer.ts'

/** The cash counted in the drawer at the end of a day: one document per day. */
export const dayClosings = docFamily('offers', 'dc_', {
  k: oneOf('dclose'),
  opening: looseDecimal(),
  counted: looseDecimal(),
  closed: flag(),
  note: text(),
  at: looseDecimal(),
})

export type DayClosing = DocOf<typeof dayClosings>

export const dayClosingUid = (day: string): string => dayClosings.prefix + day

/** The closed days of the general store. */
export const storeClosings = (shop: ShopController): (Closing & DayClosing)[] =>
  shop.docs
    .of(dayClosings)
    .rows.filter((closing) => closing.closed)
    .map((closing) => ({ ...closing, day: closing.uid.slice(dayClosings.prefix.length) }))

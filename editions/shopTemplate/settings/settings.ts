import type { Doc } from '#core/database/documents/docFamily.ts'
import {
  type Fields,
  looseInteger,
  looseText,
  strictFlag,
  type ValuesOf,
  whenMissing,
  within,
} from '#core/database/field.ts'
import { profileFields, settingsDocument } from '#editions/shared/settings/settingsDocument.ts'
import type { Prefix } from '../records.ts'

const settingsFields = {
  ...profileFields,
  /** stands before the number of every bill */
  prefix: looseText(),
  /** the note under a bill */
  terms: looseText(),
}

export const tradeSettingsFields = {
  owner: looseText(),
  /** a customer's kind chooses the rates */
  rate3: strictFlag(true),
  /** godam and dukaan are counted apart */
  godam: strictFlag(true),
  quoteDays: whenMissing(7, within(1, 90, looseInteger())),
  quoteNote: whenMissing('Rate {date} tak pakka. Company rate badla to quotation update hogi.', looseText()),
}

export type BooksSettings = Doc<ValuesOf<typeof settingsFields>>

export interface TradeSettings extends BooksSettings, ValuesOf<typeof tradeSettingsFields> {
  /** the udhaar limit that a new customer is offered */
  limit: number
  brands: string[]
}

export const settingsFamily = <Own extends Fields>(prefix: Prefix, own: Own) =>
  settingsDocument<Omit<typeof settingsFields, keyof Own> & Own>(`${prefix}_cfg`, { ...settingsFields, ...own })

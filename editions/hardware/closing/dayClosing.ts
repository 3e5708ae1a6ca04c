import type { Closing } from '#core/closing/drawer.ts'
import { type DocOf, newestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, mapOf } from '#core/database/field.ts'
import { dayKey, dayStart } from '#core/formats/dates.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type DrawerState, drawerState } from '#editions/shared/closing/drawerCount.ts'
import { booksFamily } from '#editions/shopTemplate/records.ts'

const closingFields = {
  /** midnight of the day that was closed */
  day: looseInteger(),
  opening: looseDecimal(),
  cashIn: looseDecimal(),
  cashOut: looseDecimal(),
  expected: looseDecimal(),
  counted: looseDecimal(),
  /** taken to the bank or home */
  deposit: looseDecimal(),
  /** the number of banknotes by their value, and the amount in `coins` */
  notes: mapOf(looseInteger()),
  /** the day's cash by where it came from or went */
  parts: mapOf(looseDecimal()),
  note: looseText(),
  by: looseText(),
  createdAt: looseInteger(),
}

const family = booksFamily('hw_log', 'close_', [closingFields, {}], { tag: 'close', order: newestFirst('day') })

/**
 * The evening count of the cash drawer, one document for each day. The day is the date in its key: the stored midnight
 * was that of the time zone at that time, and would be another day in one further west.
 */
export const dayClosings: typeof family = {
  ...family,
  read(doc) {
    const closing = family.read(doc)
    const date = doc.uid.slice(family.prefix.length).replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')
    return { ...closing, day: dayStart(date) || closing.day }
  },
}

export type DayClosing = DocOf<typeof dayClosings>

export const dayClosingId = (day: number): string => dayClosings.prefix + dayKey(day).replaceAll('-', '')

/** The closed days as any kind stores them. */
export const drawerCounts = ({ docs }: ShopController): Closing[] =>
  docs.of(dayClosings).rows.map((closing) => ({ ...closing, day: dayKey(closing.day), at: closing.createdAt }))

/** What stays in the drawer for the next day. */
export const closingCarry = ({ counted, deposit }: DayClosing): number => counted - deposit

export const closingDifference = ({ counted, expected }: DayClosing): number => counted - expected

export const closingStatus = (closing: DayClosing, tolerance: number): DrawerState =>
  drawerState(closingDifference(closing), (size) => size <= tolerance)

import { type Doc, newestFirst } from '#core/database/documents/docFamily.ts'
import {
  type Fields,
  looseDecimal,
  looseInteger,
  looseText,
  paperNumber,
  type ValuesOf,
  within,
} from '#core/database/field.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import type { BooksBillLine } from '../bills/bill.ts'
import { booksFamily, type Prefix } from '../records.ts'

const lastStep = 3

/** Goods on their way to a customer: a dealer order sent by cargo, or a delivery to a building site. */
const deliveryFields = {
  no: paperNumber(),
  date: looseInteger(),
  bill: looseText(),
  cust: looseText(),
  /** the site, or the dealer's city */
  site: looseText(),
  address: looseText(),
  /** the goods as free text */
  items: looseText(),
  /** the driver, or the cargo company */
  driver: looseText(),
  /** the vehicle, or the number of the bilty */
  vehicle: looseText(),
  phone: looseText(),
  charge: looseDecimal(),
  step: within(0, lastStep, looseInteger()),
  note: looseText(),
  createdAt: looseInteger(),
}

export type DeliveryOrder = Doc<ValuesOf<typeof deliveryFields>>

export const deliveryFamily = <Own extends Fields>(prefix: Prefix, own: Own) =>
  booksFamily(`${prefix}_log`, 'del_', [deliveryFields, own], { tag: 'del', order: newestFirst('date', 'no') })

export const hasArrived = ({ step }: DeliveryOrder): boolean => step === lastStep

export const isRunning = ({ step }: DeliveryOrder): boolean => step < lastStep

/** It arrived, and its date is more than 30 days ago: it may be cleared from the list. */
export const isOld = (delivery: DeliveryOrder, now: number): boolean =>
  hasArrived(delivery) && now - delivery.date > 30 * dayLength

export const stepTones = ['neutral', 'warning', 'info', 'success'] as const

/** "5 dzn Oil Filter • 100 pc Plug" */
export const goodsSummary = (lines: readonly BooksBillLine[]): string =>
  dotted(...lines.map(({ qty, unit, name }) => `${quantityText(qty, unit)} ${name}`))

/** The pieces of a text between its separators, without the empty ones. */
const piecesOf = (text: string, separators: RegExp): string[] =>
  text
    .split(separators)
    .map((piece) => piece.trim())
    .filter(Boolean)

/** The goods of such a summary, or of a text typed in lines or with commas. The comma of "1,500 eent" parts none. */
export const goodsIn = (text: string): string[] => piecesOf(text, /(?<!\d),|,(?!\d)|[\n•]/)

export const cityOf = (address: string): string => piecesOf(address, /,/).at(-1) ?? ''

import type { DataMap } from '#core/database/field.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { trimmed } from '#core/formats/texts.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { type AgencySettings, noRateFor, rateOf } from '../../access/settings.ts'
import type { DocumentLine } from './lineDocument.ts'

/** What is typed into a row of a document, or into its header, by stored key. Every key of its table is there. */
export type Row = Readonly<Record<string, string>>

export interface RowField {
  key: string
  label: string
  /**
   * plain text unless given; `entryDay` is today's until another is picked, and `walkIn` the name of a customer without an
   * account, beside `customer_id`
   */
  form?: 'capitals' | 'number' | 'date' | 'entryDay' | 'currency' | 'supplier' | 'customer' | 'walkIn' | 'consultant'
  /** a number of pieces, nights or people */
  whole?: boolean
  hint?: string
  /** makes it a choice; `hint` is then the label of an empty first entry */
  choices?: readonly string[]
  /** the label of a choice that is not shown as it is stored */
  labels?: Row
  when?: (row: Row) => boolean
  /** it is worked out, not typed */
  shows?: (row: Row) => string
}

/** The buying or the selling side of a row. */
export interface Side {
  fields: readonly RowField[]
  /** in the side's own currency */
  amount: (row: Row) => number
  /** the key that holds the currency; rupees without one */
  currency?: string
  title?: string
  total?: string
}

/** Rupees. */
export interface Amounts {
  buy: number
  sell: number
}

export interface RowKind {
  /** the key under which a document stores these rows */
  key: string
  noun: string
  title?: string
  addLabel?: string
  fields: readonly RowField[]
  /** a kind without sides makes no line: a flight */
  sides?: Record<keyof Amounts, Side>
  line?: (row: Row, amounts: Amounts) => Partial<DocumentLine>
  defaults?: () => Row
  /** what a new row takes over from the last one */
  repeat?: readonly string[]
  /** a document has exactly one */
  isSingle?: boolean
  /** brings a stored row of an older form up to date */
  upgrade?: (stored: Row) => Row
  /** what else changes when a field does */
  follow?: (row: Row, changed: string) => Row
}

export const fieldsOf = ({ fields, sides }: RowKind): RowField[] =>
  [...fields, ...(sides?.buy.fields ?? []), ...(sides?.sell.fields ?? [])].filter(({ shows }) => !shows)

export const blankRow = (fields: readonly RowField[]): Row => Object.fromEntries(fields.map(({ key }) => [key, '']))

export function newRow(kind: RowKind, last?: Row): Row {
  const repeated = last && kind.repeat?.filter((key) => last[key]).map((key) => [key, last[key]])
  return { ...blankRow(fieldsOf(kind)), ...kind.defaults?.(), ...Object.fromEntries(repeated ?? []) }
}

/** The texts and numbers of a stored map as a form holds them. */
export const textsOf = (stored: object): Row =>
  Object.fromEntries(
    Object.entries(stored).flatMap(([key, value]) =>
      typeof value === 'string' || typeof value === 'number' ? [[key, String(value)]] : [],
    ),
  )

// A row is stored with the exchange rates that it was priced at. An edit keeps a rate until the side's amount or
// currency changes, so that correcting a name months later does not move the debt.
const sideNames = ['buy', 'sell'] as const
const rateKey = (side: keyof Amounts) => `${side}_fx`
const pricedKey = (side: keyof Amounts) => `${side}_priced`
const currencyOf = (side: Side, row: Row) => (side.currency && row[side.currency]) || 'PKR'
const priceText = (side: Side, row: Row) => `${side.amount(row)} ${currencyOf(side, row)}`

export function openRow(kind: RowKind, stored: object): Row {
  const texts = textsOf(stored)
  const row = { ...newRow(kind), ...(kind.upgrade?.(texts) ?? texts) }
  for (const name of sideNames) {
    const side = kind.sides?.[name]
    if (!side) continue
    row[pricedKey(name)] = priceText(side, row)
    for (const { key, form } of side.fields) if (form === 'number' && row[key] === '0') row[key] = ''
  }
  return row
}

/** Whether the row was stored before, so that its cost may be a secret. Who types a new one types its cost. */
export const isStoredRow = (row: Row): boolean => row[pricedKey('buy')] !== undefined

/** The rate that a stored side keeps. */
const keptRate = (side: Side, name: keyof Amounts, row: Row): number =>
  row[pricedKey(name)] === priceText(side, row) ? Number(row[rateKey(name)]) : 0

/** Rupees for one unit of the side's currency; 0 when there is no rate. */
export const rateFor = (side: Side, name: keyof Amounts, row: Row, settings: AgencySettings): number =>
  keptRate(side, name, row) || rateOf(settings, currencyOf(side, row))

export function rowAmounts({ sides }: RowKind, row: Row, settings: AgencySettings): Amounts {
  const [buy, sell] = sideNames.map((name) =>
    sides ? sides[name].amount(row) * rateFor(sides[name], name, row, settings) : 0,
  )
  return { buy, sell }
}

export const sumAmounts = (all: readonly Amounts[]): Amounts => ({
  buy: sumOf(all, ({ buy }) => buy),
  sell: sumOf(all, ({ sell }) => sell),
})

/** Why a row cannot be priced. */
export function priceRefusal({ sides }: RowKind, row: Row, settings: AgencySettings): string | undefined {
  if (!sides) return undefined
  for (const name of sideNames) {
    const side = sides[name]
    if (side.amount(row) < 0) return 'Amount minus mein nahi ho sakti.'
    if (side.amount(row) > 0 && rateFor(side, name, row, settings) === 0) return noRateFor(currencyOf(side, row))
  }
}

/** Something was typed, beyond what a new row starts with or takes over from the row before it. */
export function isFilled(kind: RowKind, row: Row): boolean {
  const fresh = newRow(kind)
  const isTyped = ({ key, form }: RowField) =>
    form !== 'date' && !kind.repeat?.includes(key) && row[key].trim() !== '' && row[key].trim() !== fresh[key]
  return fieldsOf(kind).some(isTyped)
}

/** Amounts and counts as numbers, the rest as trimmed texts, and the rates that the row is priced at. */
export function storedRow(kind: RowKind, row: Row, settings: AgencySettings): DataMap {
  const stored: DataMap = { ...trimmed(row) }
  for (const { key, form } of fieldsOf(kind)) if (form === 'number') stored[key] = numberIn(row[key])
  for (const name of sideNames) {
    delete stored[pricedKey(name)]
    const side = kind.sides?.[name]
    if (side?.currency) stored[rateKey(name)] = rateFor(side, name, row, settings)
  }
  return stored
}

export function lineOf(kind: RowKind, row: Row, settings: AgencySettings): DocumentLine {
  const amounts = rowAmounts(kind, row, settings)
  const plain = { cat: 'service', sup: row.sup ?? '', desc: '', detail: '', qty: 1, rate: '' }
  return { ...plain, ...amounts, ...kind.line?.(trimmed(row), amounts) }
}

/** The words that are not empty: "PIA ISB-JED". */
export const spaced = (...words: string[]): string => words.filter(Boolean).join(' ')

/** "PNR ABC123", or nothing without a value. */
export const labelled = (label: string, value: string): string => value && `${label} ${value}`

/** A count of which 0 and an empty field mean 1. */
export const countIn = (text: string): number => (numberIn(text) > 0 ? numberIn(text) : 1)

/** A side with one amount, in the currency that the key holds or in rupees. */
export const pricedSide = (key: string, label: string, currency?: string): Side => ({
  fields: [{ key, label, form: 'number' }, ...(currency ? [currencyField(currency)] : [])],
  amount: (row) => numberIn(row[key]),
  currency,
})

/** The same for a price of one, which counts as often as the row's `qty` says. */
export const perPieceSide = (key: string, label: string, currency?: string): Side => ({
  ...pricedSide(key, label, currency),
  amount: (row) => numberIn(row[key]) * countIn(row.qty),
})

export const currencyField = (key: string, label = 'Currency *'): RowField => ({ key, label, form: 'currency' })

export const roomsOf = (row: Row): number => Math.max(1, numberIn(row.rooms))
export const roomsText = (row: Row): string => `${row.room_type} x${roomsOf(row)}`

/** How often the rate of a stay is paid. Its line counts these, so that quantity times rate is the amount. */
export const roomNightsOf = (row: Row): number => numberIn(row.nights) * roomsOf(row)

/** A side of a hotel stay: the rate for one room and night, in the keys "buy_rate" and "buy_cur" or their like. */
export const staySide = (name: keyof Amounts, label: string): Side => ({
  ...pricedSide(`${name}_rate`, label, `${name}_cur`),
  amount: (row) => numberIn(row[`${name}_rate`]) * roomNightsOf(row),
})

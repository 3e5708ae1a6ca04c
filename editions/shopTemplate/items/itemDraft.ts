import { changedValues } from '#core/database/documents/docFamily.ts'
import { readFields } from '#core/database/field.ts'
import { numberFieldText, numberIn, typedNumber, wholeIn } from '#kit/formats/typedNumber.ts'
import type { TradeKind } from '../BooksKind.ts'
import type { Values } from '../records.ts'
import { categoryUnits, type ItemUnit, type StockItem } from './item.ts'
import { unitsAfter } from './rates.ts'

export type UnitRow = Record<'name' | 'factor' | 'rate', string>

/** An item while it is being typed: its numbers are texts. */
export type ItemDraft<Item = StockItem> = {
  [Key in keyof Required<Values<Item>>]: Key extends 'units'
    ? UnitRow[]
    : Required<Values<Item>>[Key] extends number
      ? string
      : Values<Item>[Key]
}

const unitRows = (units: readonly ItemUnit[]): UnitRow[] =>
  units.map(({ n, f, r }) => ({ name: n, factor: numberFieldText(f), rate: numberFieldText(r) }))

/** The units that a new item of a category starts with, as the form shows them. */
export function categoryDraft(kind: TradeKind, cat: string): Pick<ItemDraft, 'cat' | 'base' | 'units'> {
  const { base, units } = categoryUnits(kind, cat)
  return { cat, base, units: unitRows(units) }
}

/**
 * The units once the base unit is another one. A category's units belong to its own base unit: there are 12 piece in a
 * dozen, but no 12 bori. Units that the user has changed stay.
 */
export function withBase(kind: TradeKind, { cat, base: before, units }: ItemDraft, base: string): Partial<ItemDraft> {
  const usual = categoryDraft(kind, cat)
  const unitsFor = (unit: string) => ((unit.trim() || usualBase(kind)) === usual.base ? usual.units : [])
  const isUntouched = JSON.stringify(units) === JSON.stringify(unitsFor(before))
  return { base, ...(isUntouched && { units: unitsFor(base) }) }
}

/** A retail rate that is typed takes the units' own ones along, until the user has changed them himself. */
export function withRetail(kind: TradeKind, item: StockItem, draft: ItemDraft, retail: string): Partial<ItemDraft> {
  const rowsAt = (typed: string) => unitRows(unitsAfter(kind, item, { retail: numberIn(typed) || item.retail }))
  const [before, now] = [rowsAt(draft.retail), rowsAt(retail)]
  const rowNow = (row: UnitRow) => now.find((_, at) => JSON.stringify(before[at]) === JSON.stringify(row)) ?? row
  return changedValues(draft, { retail, units: draft.units.map(rowNow) })
}

const blankItem = ({ families }: TradeKind) => readFields(families.items.fields, {}) as Record<string, unknown>

/** The base unit of an item whose field was left empty. */
export const usualBase = (kind: TradeKind): string => String(blankItem(kind).base)

/** What the form begins with: a stored item, or the first values of a new one. */
export function draftOf(kind: TradeKind, item: Partial<StockItem>): ItemDraft {
  const values = Object.entries(readFields(kind.families.items.fields, item))
  const texts = values.map(([key, value]) => [key, typeof value === 'number' ? numberFieldText(value) : value])
  return { ...Object.fromEntries(texts), units: unitRows(item.units ?? []) }
}

interface Editing {
  /** the item that the form was opened with, and its draft at that time */
  item: StockItem
  start: ItemDraft
}

/** The values to store. Of an existing item only those that were changed, so that a cost or rate set meanwhile stays. */
export function valuesOfDraft(
  kind: TradeKind,
  draft: ItemDraft,
  editing?: Editing,
  wholeNumbers: readonly string[] = [],
): Partial<StockItem> {
  const blank = blankItem(kind)
  const base = draft.base.trim() || usualBase(kind)
  const changes = editing ? changedValues(editing.start, draft) : draft
  const isChanged = (key: string) => key in changes
  const read = (key: string, typed: unknown) => {
    if (typeof typed !== 'string') return typed
    if (typeof blank[key] !== 'number') return key === 'base' ? base : typed.trim()
    return wholeNumbers.includes(key) ? wholeIn(typed) : numberIn(typed)
  }
  const changed = Object.entries(draft).filter(([key]) => key !== 'units' && isChanged(key))
  const values: Partial<StockItem> = Object.fromEntries(changed.map(([key, typed]) => [key, read(key, typed)]))
  if (isChanged('units') || isChanged('base')) values.units = unitsOf(draft.units, base, editing?.item.units ?? [])
  return values
}

/** Unfinished rows are left out. The form shows only a unit's retail rate: the others stay while it is the same unit. */
function unitsOf(rows: readonly UnitRow[], base: string, stored: readonly ItemUnit[]): ItemUnit[] {
  const units: ItemUnit[] = []
  for (const row of rows) {
    const n = row.name.trim()
    const f = numberIn(row.factor)
    if (!n || f <= 0 || n === base || units.some((unit) => unit.n === n)) continue
    const same = stored.find((unit) => unit.n === n && unit.f === f)
    units.push({ ...same, n, f, r: typedNumber(row.rate) || undefined })
  }
  return units
}

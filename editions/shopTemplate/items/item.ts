import type { Doc } from '#core/database/documents/docFamily.ts'
import {
  type Field,
  type Fields,
  listOf,
  looseDecimal,
  looseInteger,
  looseText,
  type ValuesOf,
} from '#core/database/field.ts'
import { memoize } from '#core/database/memoize.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { roundMoney } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import type { Category, TradeKind } from '../BooksKind.ts'
import { accountsOf, booksFamily, factor, type Prefix } from '../records.ts'

/** A number that is stored only when it is above 0. */
export const whenPositive: Field<number | undefined> = {
  read: (value) => Math.max(looseDecimal().read(value), 0) || undefined,
}

/** A unit that an item is also sold in: its name, the base units in it, and its own rates by party kind. */
export interface ItemUnit {
  n: string
  f: number
  r?: number
  t?: number
  w?: number
  dl?: number
}

const unitFields = { n: looseText(), f: factor, r: whenPositive, t: whenPositive, w: whenPositive, dl: whenPositive }

/** Stock, cost and rates are per base unit. */
const itemFields = {
  name: looseText(),
  cat: looseText(),
  brand: looseText(),
  /** the same part of other brands, or the same item in other sizes */
  group: looseText(),
  size: looseText(),
  base: looseText(),
  units: listOf(unitFields) as Field<ItemUnit[]>,
  cost: looseDecimal(),
  retail: looseDecimal(),
  wholesale: looseDecimal(),
  /** from this quantity on a retail customer gets the wholesale rate */
  wsMin: looseDecimal(),
  /** minimum stock; 0 for none */
  min: looseDecimal(),
  rack: looseText(),
  barcode: looseText(),
  /** opening stock in the godam and in the dukaan */
  openG: looseDecimal(),
  openD: looseDecimal(),
  /** the usual supplier */
  sup: looseText(),
  note: looseText(),
  createdAt: looseInteger(),
}

/** The rates that only one of the kinds has. */
export type OwnRates = Partial<Record<'mechanic' | 'thekedar' | 'dealer', number>>

export type StockItem = Doc<ValuesOf<typeof itemFields>> & OwnRates

export function itemFamily<Own extends Fields>(prefix: Prefix, own: Own) {
  const { godam, vodevu } = accountsOf(prefix)
  return booksFamily(`${prefix}_cfg`, 'item_', [itemFields, own], {
    tag: 'item',
    lookups: ['barcode'],
    keptOnRestore: ['openG', 'openD'],
    order: (a, b) => {
      const [first, second] = [displayName(a).toLowerCase(), displayName(b).toLowerCase()]
      return first < second ? -1 : first > second ? 1 : 0
    },
    post: (item, post) => {
      post(godam, item.uid, item.openG)
      post(vodevu, item.uid, item.openD)
    },
  })
}

/** "Brake Pad (Front)": for titles, tiles, dialogs and the search. */
export const displayName = ({ name, size }: Pick<StockItem, 'name' | 'size'>): string =>
  size && !name.toLowerCase().includes(size.toLowerCase()) ? `${name} (${size})` : name

export const categoryOf = ({ categories }: TradeKind, key: string): Category =>
  categories.find((category) => category.key === key) ?? categories[categories.length - 1]

export function categoryUnits(kind: TradeKind, key: string): Pick<StockItem, 'base' | 'units'> {
  const { base, units = [] } = categoryOf(kind, key)
  return { base, units: [...units] }
}

const byGroup = memoize((items: { rows: readonly StockItem[] }) =>
  Map.groupBy(items.rows, ({ group }) => group.toLowerCase()),
)

/** The items of an item's group, the item itself among them; none for an item without a group. */
export const sameGroup = <Item extends StockItem>(items: { rows: readonly Item[] }, { group }: Item): Item[] =>
  ((group && byGroup(items).get(group.toLowerCase())) || []) as Item[]

const baseUnit = (item: StockItem): ItemUnit => ({ n: item.base, f: 1 })

/** The units that can be chosen, the base unit first. */
export const allUnits = (item: StockItem): ItemUnit[] => [
  baseUnit(item),
  ...item.units.filter((unit) => unit.n.trim() !== '' && unit.n !== item.base),
]

export const unitChoices = (item: StockItem) => allUnits(item).map(({ n }) => ({ value: n, label: n }))

/** A name that the item does not have means its base unit. */
export const unitNamed = (item: StockItem, name: string): ItemUnit =>
  allUnits(item).find((unit) => unit.n === name) ?? baseUnit(item)

export const largestUnit = (item: StockItem): ItemUnit =>
  item.units.reduce((largest, unit) => (unit.f > largest.f ? unit : largest), baseUnit(item))

/** "2 dzn (24 pc)", or "12 pc" for an item without a larger unit. */
export function qtyInLargestUnit(item: StockItem, quantity: number, withBase = true): string {
  const { n, f } = largestUnit(item)
  const inBase = quantityText(quantity, item.base)
  if (f <= 1) return inBase
  const inLargest = quantityText(roundMoney(quantity / f), n)
  return withBase ? `${inLargest} (${inBase})` : inLargest
}

/** "1 bori = 50 kg • 1 ton = 1000 kg"; empty for an item with one unit. */
export const unitSummary = (item: StockItem): string =>
  dotted(
    ...allUnits(item)
      .slice(1)
      .map(({ n, f }) => `1 ${n} = ${quantityText(f, item.base)}`),
  )

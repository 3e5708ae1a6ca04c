import { sumOf } from '#core/formats/sumOf.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { fieldText } from '../forms.ts'
import { lineName } from '../orders/order.ts'
import { type DealRow, type MenuItem, menuItemSeparatePrice } from './menuItem.ts'

/** A menu item as its form holds it: numbers as typed, and the rows of every type while the type can still change. */
export interface ItemDraft
  extends Pick<
    MenuItem,
    'name' | 'cat' | 'station' | 'type' | 'dealRows' | 'desc' | 'barcode' | 'active' | 'photo' | 'recipe'
  > {
  price: string
  cost: string
  sizes: { n: string; p: string; c: string }[]
  /** what a deal contains besides its rows */
  parts: string[]
}

type FindItem = (uid: string) => MenuItem | undefined

export function draftOf(item: MenuItem): ItemDraft {
  const { name, cat, station, type, dealRows, desc, barcode, active, photo, recipe } = item
  const sizes = item.sizes.length > 0 ? item.sizes : ['Small', 'Medium', 'Large'].map((n) => ({ n, p: 0, c: 0 }))
  return {
    name,
    cat,
    station,
    type,
    dealRows,
    desc,
    barcode,
    active,
    photo,
    recipe,
    price: fieldText(item.price),
    cost: fieldText(item.cost),
    sizes: sizes.map(({ n, p, c }) => ({ n, p: fieldText(p), c: fieldText(c) })),
    parts: item.deal.slice(dealRows.length),
  }
}

/** What the rows of a deal would sell for one by one, and what they cost. */
export function dealTotals(rows: readonly DealRow[], find: FindItem): { price: number; cost: number } {
  const sum = (key: 'p' | 'c') => sumOf(rows, ({ m, s, q }) => menuItemSeparatePrice(find(m), s)[key] * q)
  return { price: sum('p'), cost: sum('c') }
}

/** Only the data of the chosen type is kept. */
export function itemOf({ parts, ...draft }: ItemDraft, find: FindItem) {
  const isSized = draft.type === 'sizes'
  const isDeal = draft.type === 'deal'
  const dealRows = isDeal ? draft.dealRows : []
  const sizes = draft.sizes.map(({ n, p, c }) => ({ n: n.trim(), p: numberIn(p), c: numberIn(c) }))
  return {
    ...draft,
    name: draft.name.trim(),
    desc: draft.desc.trim(),
    barcode: draft.barcode.trim(),
    price: isSized ? 0 : numberIn(draft.price),
    cost: isSized ? 0 : numberIn(draft.cost) || dealTotals(dealRows, find).cost,
    sizes: isSized ? sizes.filter(({ n, p }) => n && p > 0) : [],
    dealRows,
    deal: isDeal
      ? [...dealRows.map(({ m, s, q }) => `${q} ${lineName({ n: find(m)?.name ?? 'Item', s })}`), ...parts]
      : [],
  }
}

export function itemProblem(item: ReturnType<typeof itemOf>): string | undefined {
  const { name, type, sizes, price } = item
  if (!name) return 'Naam likhein'
  if (type !== 'sizes') return price > 0 ? undefined : 'Price likhein'
  if (sizes.length === 0) return 'Kam az kam 1 size ki price likhein'
  // an order finds the price of a size by its name
  return new Set(sizes.map(({ n }) => n)).size < sizes.length ? 'Har size ka naam alag rakhein' : undefined
}

import { quantityText, rateText } from '#core/formats/numberText.ts'
import { floatError } from '#core/formats/tolerances.ts'
import { letterhead, type TradeStore } from '#editions/shopTemplate/BooksStore.ts'
import { categoryOf, largestUnit, type StockItem } from '#editions/shopTemplate/items/item.ts'
import { rateFor } from '#editions/shopTemplate/items/rates.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { nameWithSize } from '../items/item.ts'
import { type Raise, type RateKey, type Rates, raisedRate, rateKeys, rateLabels } from './rateChange.ts'

/** What has been typed into the rate fields and is not saved yet, by item. */
export type RateEdits = ReadonlyMap<string, Partial<Record<RateKey, string>>>

export const savedRate = (item: StockItem, key: RateKey): number => item[key] ?? 0

/** An emptied field means a rate of 0. */
export const differs = (item: StockItem, key: RateKey, typed: string | undefined): boolean =>
  typed !== undefined && Math.abs(numberIn(typed) - savedRate(item, key)) > floatError

/** It starts from the saved rates, so a second press adds nothing. Only a retail rate may begin at 0. */
export function withRaise(
  edits: RateEdits,
  items: readonly StockItem[],
  keys: readonly RateKey[],
  raise: Raise,
): RateEdits {
  const next = new Map(edits)
  for (const item of items) {
    const raised = keys
      .filter((key) => key === 'retail' || savedRate(item, key) > 0)
      .map((key) => [key, `${raisedRate(savedRate(item, key), raise)}`])
    next.set(item.uid, { ...edits.get(item.uid), ...Object.fromEntries(raised) })
  }
  return next
}

interface ChangedItem {
  item: StockItem
  rates: Rates
}

export const changedItems = ({ items }: TradeStore, edits: RateEdits): ChangedItem[] =>
  [...edits].flatMap(([uid, typed]) => {
    const item = items.get(uid)
    const keys = rateKeys.filter((key) => item && differs(item, key, typed[key]))
    const rates = Object.fromEntries(keys.map((key) => [key, numberIn(typed[key] ?? '')]))
    return item && keys.length > 0 ? [{ item, rates }] : []
  })

/** "Sariya +2%": `scope` is the chosen group or category, if any. */
export function changeTitle(scope: string, { amount, isPercent }: Raise): string {
  const by = `${amount > 0 ? '+' : ''}${isPercent ? `${amount}%` : `Rs ${amount}`}`
  return `${scope} ${amount ? by : ''}`.trim() || 'Rate badla'
}

/** The first changes, to be checked before they are saved. */
export function changesText(changes: readonly ChangedItem[]): string {
  const lines = changes.slice(0, 6).map(({ item, rates }) => {
    const moves = rateKeys
      .filter((key) => key in rates)
      .map((key) => `${rateLabels[key]} ${quantityText(savedRate(item, key))} → ${quantityText(rates[key] ?? 0)}`)
    return `• ${nameWithSize(item)}: ${moves.join(', ')}`
  })
  return [...lines, ...(changes.length > 6 ? [`... aur ${changes.length - 6}`] : [])].join('\n')
}

/** Today's retail rates as a message. */
export function rateListText(books: TradeStore, items: readonly StockItem[], now = Date.now()): string {
  const { shopName, phone, currency } = letterhead(books)
  const lines = items.flatMap((item, at) => {
    const per = (unit: string) => `${currency} ${rateText(rateFor(books.kind, item, unit, 'retail'))}/${unit}`
    const largest = largestUnit(item)
    const line = `${nameWithSize(item)}: ${per(item.base)}${largest.f > 1 ? ` (${per(largest.n)})` : ''}`
    return item.cat === items[at - 1]?.cat ? [line] : ['', `_${categoryOf(books.kind, item.cat).label}_`, line]
  })
  return [
    `*${shopName}*`,
    `*Aaj ka rate* • ${dateText(now)}`,
    ...lines,
    '',
    `Rate tabdeel ho sakta hai. Order: ${phone}`,
  ].join('\n')
}

/*
 * Adapts the template's item and purchase pages to a hardware shop by supplying labels, rates,
 * size chips and extra actions. Several parts depend on the shop's settings: a switched-off
 * feature yields an empty list or undefined, so its button is left out. The history screen is
 * imported only when it is opened.
 */
import type { GoodsPages, ShownItem } from '#editions/shopTemplate/items/GoodsPages.ts'
import { categoryOf, displayName, type StockItem, sameGroup, unitSummary } from '#editions/shopTemplate/items/item.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { priceText } from '#kit/formats/money.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { nameWithSize } from './items/item.ts'
import { LastRate } from './items/LastRate.tsx'
import { type HardwareStore, hardware } from './kind.ts'
import { entries } from './menu.ts'

const categoryLabel = (item: StockItem) => categoryOf(hardware, item.cat).label

/**
 * Gives undefined instead of a function that does nothing, so callers can tell that the ledger is
 * off.
 */
const history = (books: HardwareStore, item: StockItem) =>
  books.settings.itemLedger
    ? async () => (await import('./items/ItemHistoryScreen.tsx')).openItemHistory(books, item)
    : undefined

/**
 * With an item the board opens on its `group` page for that record; without one the entry opens
 * plainly.
 */
const rateBoard = ({ settings }: HardwareStore, label: string, item?: StockItem): PageAction[] =>
  settings.rateBoard
    ? [{ label, icon: 'rate_board', run: () => openEntry(entries.rate, item && { sub: 'group', recordId: item.uid }) }]
    : []

/** The other sizes of an item. */
function sizeChips({ books, item, show }: ShownItem) {
  // An item without a size is labelled by its name. The numeric comparison puts 4" before 10",
  // which plain text order would reverse.
  const sizes = sameGroup(books.items, item)
    .map(({ uid, size, name }) => ({ value: uid, label: size || name }))
    .sort((a, b) => a.label.localeCompare(b.label, 'en', { numeric: true }))
  // A single size leaves nothing to choose, so the result is false and React draws nothing.
  return sizes.length > 1 && <Chips label="Size" choices={sizes} value={item.uid} onChange={show} oneLine />
}

/** Items and purchases on the template's pages. */
export const goodsPages: GoodsPages = {
  list: {
    about: categoryLabel,
    column: { label: 'Units', cell: (item) => unitSummary(item) || item.base },
    rates: ({ settings }) => (settings.rate3 ? ['thekedar', 'wholesale'] : []),
    tile: (item) => `${categoryLabel(item)} • ${priceText(item.retail)} / ${item.base}`,
    exported: {
      texts: { Item: nameWithSize, Category: categoryLabel },
      // 0 for an item that has no rate of its own for them
      rates: { Thekedar: (item: StockItem) => item.thekedar ?? 0 },
    },
    actions: (books: HardwareStore) => rateBoard(books, 'Aaj ka rate'),
  },
  detail: {
    // The group is the title because the size chips switch between its items; the size follows as
    // the mark, such as (4").
    title: (item) => item.group || displayName(item),
    mark: ({ size }) => size && ` (${size})`,
    head: sizeChips,
    actions: (books: HardwareStore, item) => {
      // Undefined when the ledger is off, in which case the spread below adds no history action.
      const run = history(books, item)
      return [
        ...(run ? [{ label: 'Item history', icon: 'ledger', run }] : []),
        ...rateBoard(books, 'Aaj ka rate (group)', item),
      ]
    },
    history,
  },
  form: { category: 'hardware' },
  purchase: { RateHint: LastRate, explainedLine: 0 },
}

/*
 * Joins items with their stock and derives from that one figure whether an item is out, low or
 * well stocked. The labels, tones and status pills rest on the same tests, so they agree with each
 * other wherever they are drawn. A separate hook narrows a list of items by category and search
 * text and hands back the chips that control it.
 */
import { useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Photo } from '#kit/pictures/Photo.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { listAgencyRecords } from '../../access/record.ts'
import { photoSource } from '../../papers/photos.ts'
import { type InventoryItem, inventoryItems, isService, itemStock } from './item.ts'

/**
 * The stock is not a stored field but a figure taken from the books when the list was made, so it
 * is as old as that list.
 */
export type StockedItem = InventoryItem & { stock: number }

/** By name, each with its stock. */
export const stockedItems = (shop: ShopController): StockedItem[] =>
  listAgencyRecords(shop, inventoryItems).map((item) => ({ ...item, stock: itemStock(shop, item) }))

/**
 * A stock below 0 also counts as out.
 */
export const isOut = (item: StockedItem): boolean => !isService(item) && item.stock <= 0
/**
 * With an alert of 0 or more, an item that is out is low as well, so callers have to ask isOut
 * first.
 */
export const isLow = (item: StockedItem): boolean => !isService(item) && item.stock <= item.low_alert

/** Profit as a share of the sale rate: "25%". */
export const marginText = (cost: number, saleRate: number): string =>
  `${saleRate > 0 ? Math.round(((saleRate - cost) * 100) / saleRate) : 0}%`

/**
 * Two fields are enough, so a half-typed item from a form can be pictured too.
 */
type Pictured = Pick<InventoryItem, 'kind' | 'photo'>

export const itemIcon = (item: Pictured) => (isService(item) ? 'service' : 'product')

export const ItemThumbnail = ({ item, size }: { item: Pictured; size: number }) => (
  <Photo
    source={photoSource(item.photo)}
    size={size}
    fallback={<IconBadge icon={itemIcon(item)} tone={isService(item) ? 'info' : 'kind'} size={size} />}
  />
)

const stockTone = (item: StockedItem) => (isOut(item) ? 'danger' : isLow(item) ? 'warning' : 'success')

/** The bar is full at four times the low-stock alert. */
export function StockLabel({ item }: { item: StockedItem }) {
  // A service leaves before its stock is used, because that number means nothing for it.
  if (isService(item)) return <Pill tone="info">∞ Service</Pill>
  // Eight units with an alert of 5 fill 8 / 20 = 0.4 of the bar. An alert of 0 or less counts as
  // 5, which avoids dividing by 0, and the floor of 0.04 leaves a sliver visible at an empty or
  // negative stock.
  const part = Math.max(0.04, item.stock / (4 * (item.low_alert > 0 ? item.low_alert : 5)))
  return (
    <Stack gap={4}>
      <Text>
        <b>{quantityText(item.stock)}</b> <small>{item.unit}</small>
      </Text>
      <ProgressBar part={part} tone={stockTone(item)} label={`${item.name}: stock`} />
    </Stack>
  )
}

export function ItemStatus({ item }: { item: StockedItem }) {
  // The order matters: at stock 0 both tests hold, and 'Out' has to win.
  const inStock = isOut(item) ? 'Out' : isLow(item) ? 'Low' : 'In stock'
  return <Pill tone={stockTone(item)}>{isService(item) ? 'Active' : inStock}</Pill>
}

export const itemTexts = ({ name, sku, barcode }: StockedItem) => [name, sku, barcode]

/** The category chips and the search over the items. A chosen category that is gone falls back to all. */
export function useItemFilter(items: readonly StockedItem[], text: string, isCounted = false) {
  const [chosen, choose] = useState('')
  // Items without a category share the group 'Other' with those that carry that name, so no group
  // has an empty key.
  const byCategory = Map.groupBy(items, ({ category }) => category || 'Other')
  const category = byCategory.has(chosen) ? chosen : ''
  const matches = matchesSearch(text)
  const choices = [['', items] as const, ...byCategory].map(([value, { length }]) => ({
    value,
    label: value || 'All',
    count: isCounted ? length : undefined,
  }))
  // The empty choice finds no group and so falls back to all items. The search applies after the
  // category, while the counts on the chips ignore the search.
  return {
    found: (byCategory.get(category) ?? items).filter((item) => matches(...itemTexts(item))),
    chips: <Chips label="Category" choices={choices} value={category} onChange={choose} />,
  }
}

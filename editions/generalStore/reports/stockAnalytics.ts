import { allTime, type DateRange } from '#core/formats/dates.ts'
import { extrasOf } from '#core/products/packsAndExtras.ts'
import type { Product } from '#core/products/product.ts'
import {
  type ArticleProduct,
  type GarmentVariant,
  garmentVariants,
  variantName,
  variantOf,
} from '#core/products/variants.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { groupOf, shareOfBill, visitAll, visitSoldLines } from './salesHistory.ts'
import type { Work } from './useFigures.ts'

/** What one size, colour, article, product, brand or season sold in the period, and what it holds now. */
export interface StockGroupTotals {
  label: string
  sold: number
  sale: number
  profit: number
  stock: number
  /** at purchase rates */
  stockValue: number
  /** within the period; 0 for never */
  lastSaleAt: number
}

export type StockGrouping = 'size' | 'color' | 'article' | 'best' | 'brand' | 'season'

export interface StockAnalytics {
  /** `best` has one group per product; a product without a brand or a season is in no such group */
  groups: Record<StockGrouping, Map<string, StockGroupTotals>>
  /** the longest unsold first */
  slow: (ArticleProduct & { days: number })[]
  /** the best selling first */
  reorder: (ArticleProduct & { soldIn30Days: number })[]
  sale: number
  profit: number
  sold: number
}

interface VariantSales {
  variant: GarmentVariant
  /** none when it was deleted: what it sold stays sold */
  product?: Product
  inPeriod: Pick<StockGroupTotals, 'sold' | 'sale' | 'profit' | 'lastSaleAt'>
  /** whatever the period */
  lastSaleAt: number
  soldIn30Days: number
}

const day = 86_400_000

/** What the garments sold and hold, by group; which have not sold for `slowDays`; and which should be ordered again. */
export function* computeStockAnalytics(
  shop: ShopController,
  period: DateRange,
  slowDays: number,
  now = Date.now(),
): Work<StockAnalytics> {
  const variants = yield* salesByVariant(shop, period, now)
  const result: StockAnalytics = {
    groups: {
      size: new Map(),
      color: new Map(),
      article: new Map(),
      best: new Map(),
      brand: new Map(),
      season: new Map(),
    },
    slow: [],
    reorder: [],
    sale: 0,
    profit: 0,
    sold: 0,
  }
  yield* visitAll(variants, (sales) => {
    const { product, variant, inPeriod, lastSaleAt, soldIn30Days } = sales
    if (!product && inPeriod.sold === 0) return
    const stock = Math.max(0, product?.stockQuantity ?? 0)
    const groups = groupsOf(shop, sales, result.groups)
    for (const totals of [result, ...groups]) {
      totals.sold += inPeriod.sold
      totals.sale += inPeriod.sale
      totals.profit += inPeriod.profit
    }
    for (const group of groups) {
      group.stock += stock
      group.stockValue += stock * (product?.purchasePrice ?? 0)
      group.lastSaleAt = Math.max(group.lastSaleAt, inPeriod.lastSaleAt)
    }
    if (!product) return
    const days = Math.floor((now - (lastSaleAt || product.createdAt || now)) / day)
    if (stock > 0 && days >= slowDays) result.slow.push({ product, variant, days })
    if (product.stockQuantity <= product.lowStockAlert && soldIn30Days > 0) {
      result.reorder.push({ product, variant, soldIn30Days })
    }
  })
  result.slow.sort((a, b) => b.days - a.days)
  result.reorder.sort((a, b) => b.soldIn30Days - a.soldIn30Days)
  return result
}

function* salesByVariant(shop: ShopController, period: DateRange, now: number): Work<VariantSales[]> {
  const byUid = new Map<string, VariantSales>()
  const add = (variant: GarmentVariant, product?: Product) => {
    const inPeriod = { sold: 0, sale: 0, profit: 0, lastSaleAt: 0 }
    byUid.set(variant.uid, { product, variant, inPeriod, lastSaleAt: 0, soldIn30Days: 0 })
  }
  yield* visitAll(shop.products.rows, (product) => {
    const variant = variantOf(shop, product)
    if (variant) add(variant, product)
  })
  yield* visitAll(shop.docs.of(garmentVariants).rows, (variant) => {
    if (!byUid.has(variant.uid)) add(variant)
  })
  yield* visitSoldLines(shop, allTime, (line, { timestamp }) => {
    const sales = byUid.get(line.productUid)
    if (sales) sales.lastSaleAt = Math.max(sales.lastSaleAt, timestamp)
  })
  yield* visitSoldLines(shop, { start: now - 30 * day, end: now }, (line, _sale, count) => {
    const sales = byUid.get(line.productUid)
    if (sales) sales.soldIn30Days += count * line.quantity
  })
  yield* visitSoldLines(shop, period, (line, sale, count) => {
    const inPeriod = byUid.get(line.productUid)?.inPeriod
    if (!inPeriod) return
    const share = shareOfBill(shop, sale, line)
    inPeriod.sold += count * line.quantity
    inPeriod.sale += count * share.sale
    inPeriod.profit += count * share.profit
    if (count > 0) inPeriod.lastSaleAt = Math.max(inPeriod.lastSaleAt, sale.timestamp)
  })
  return [...byUid.values()]
}

function groupsOf(shop: ShopController, { product, variant }: VariantSales, groups: StockAnalytics['groups']) {
  const extras = extrasOf(shop, variant)
  const labels: [StockGrouping, string | undefined][] = [
    ['size', variant.size.trim() || '-'],
    ['color', variant.color.trim() || '-'],
    ['article', variant.article.trim() || '-'],
    ['best', product?.name ?? variantName(variant.article, variant.color, variant.size)],
    ['brand', extras?.brand.trim()],
    ['season', extras?.season.trim()],
  ]
  return labels.flatMap(([grouping, label]) => {
    if (!label) return []
    const key = grouping === 'best' ? variant.uid : label.toLowerCase()
    const empty = () => ({ label, sold: 0, sale: 0, profit: 0, stock: 0, stockValue: 0, lastSaleAt: 0 })
    return groupOf(groups[grouping], key, empty)
  })
}

import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { compareSizes } from '#core/products/garmentSizes.ts'
import type { ArticleProduct } from '#core/products/variants.ts'
import { columnSum, type Report, type ReportSection } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import type { StockAnalytics, StockGrouping, StockGroupTotals } from '../../reports/stockAnalytics.ts'

export type ReportView = StockGrouping | 'dead' | 'reorder'

export const viewLabels: Record<ReportView, string> = {
  size: 'Size',
  color: 'Color',
  article: 'Article',
  best: 'Best sellers',
  brand: 'Brand',
  season: 'Season',
  dead: 'Nahi bika',
  reorder: 'Mangwana hai',
}

/** Brands and seasons are offered only to a shop that keeps them. */
export const offeredViews = (analytics?: StockAnalytics): ReportView[] =>
  (Object.keys(viewLabels) as ReportView[]).filter(
    (view) => (view !== 'brand' && view !== 'season') || (analytics?.groups[view].size ?? 0) > 0,
  )

/** Sizes as they hang in the shop; everything else by the pieces sold. */
export function groupRows({ groups }: StockAnalytics, grouping: StockGrouping): StockGroupTotals[] {
  const rows = [...groups[grouping].values()]
  if (grouping === 'size') return rows.sort((a, b) => compareSizes(a.label, b.label))
  rows.sort((a, b) => b.sold - a.sold || b.sale - a.sale)
  return grouping === 'best' ? rows.slice(0, 20) : rows
}

export const stockValueOf = ({ groups }: StockAnalytics): number =>
  [...groups.size.values()].reduce((sum, { stockValue }) => sum + stockValue, 0)

export const variantTitle = ({ variant }: ArticleProduct): string =>
  dotted(variant.article, variant.size, variant.color)

function groupSection(analytics: StockAnalytics, grouping: StockGrouping): ReportSection {
  const rows = groupRows(analytics, grouping).map(({ label, sold, sale, profit, stock, stockValue }) => [
    label,
    ...[sold, sale, profit, stock, stockValue],
  ])
  return {
    title: viewLabels[grouping],
    headers: [viewLabels[grouping], 'Bika (pcs)', 'Sale', 'Munafa', 'Stock (pcs)', 'Stock ki qeemat'],
    rows,
    amounts: [2, 3, 5],
    total: ['Total', ...[1, 2, 3, 4, 5].map((column) => columnSum(rows, column))],
  }
}

function sectionOf(analytics: StockAnalytics, view: ReportView): ReportSection {
  const title = viewLabels[view]
  if (view === 'reorder') {
    const rows = analytics.reorder.map((one) => [variantTitle(one), one.soldIn30Days, one.product.stockQuantity])
    return { title, headers: ['Maal', '30 din mein bike', 'Stock (pcs)'], rows }
  }
  if (view !== 'dead') return groupSection(analytics, view)
  const rows = analytics.slow.map((one) => {
    const { stockQuantity, purchasePrice } = one.product
    return [variantTitle(one), one.days, stockQuantity, stockQuantity * purchasePrice]
  })
  return { title, headers: ['Maal', 'Din se nahi bika', 'Stock (pcs)', 'Stock ki qeemat'], rows, amounts: [3] }
}

/** The given views as a report to hand out. */
export const garmentReport = (analytics: StockAnalytics, views: readonly ReportView[], period: string): Report => ({
  title: 'Garments Report',
  subtitle: period,
  sections: views.map((view) => sectionOf(analytics, view)).filter(({ rows }) => rows.length > 0 || views.length === 1),
  summary: [
    ['Sale', money(analytics.sale)],
    ['Munafa', money(analytics.profit)],
    ['Bike', `${quantityText(analytics.sold)} pcs`],
    ['Stock ki qeemat (khareed)', money(stockValueOf(analytics))],
  ],
})

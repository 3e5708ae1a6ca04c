import { quantityText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { findRecord, listAgencyRecords, recordsWhere } from '../../access/record.ts'
import { supplierName, supplierPurchases } from '../../parties/supplier.ts'
import { posSaleCustomerName, posSaleNumber, posSales } from '../counter/posSale.ts'
import { inventoryItems, stockMovements } from './item.ts'

export interface StockHistoryRow {
  uid: string
  /** "yyyy-MM-dd HH:mm:ss" */
  when: string
  kind: 'BUY' | 'SALE' | 'ADJ'
  title: string
  detail: string
  change: number
}

/** The history is complete once these are loaded. */
export const stockFamilies = [supplierPurchases, posSales, stockMovements]

/** What changed the stock of one item, or with an empty id of any, the latest first. */
export function stockHistory(shop: ShopController, itemId: string, most = Number.POSITIVE_INFINITY): StockHistoryRow[] {
  const isMeant = (id: string) => !itemId || id === itemId
  const buys = recordsWhere(shop, supplierPurchases, 'source_type', 'inv')
    .filter(({ source_id }) => isMeant(source_id))
    .map(
      ({ uid, no, purchase_date, created_at, package_title, qty, supplier_id }): StockHistoryRow => ({
        uid,
        when: `${purchase_date} ${created_at.slice(11, 19)}`,
        kind: 'BUY',
        title: `BUY-${no} • ${package_title} ×${quantityText(qty)}`,
        detail: supplierName(shop, supplier_id),
        change: qty,
      }),
    )
  const sales = listAgencyRecords(shop, posSales)
    .filter(({ lines }) => lines.some(({ item_id }) => isMeant(item_id)))
    .slice(0, most)
    .map((sale): StockHistoryRow => {
      const lines = sale.lines.filter(({ item_id }) => isMeant(item_id))
      return {
        uid: sale.uid,
        when: sale.dt,
        kind: 'SALE',
        title: `${posSaleNumber(sale)} • ${lines.map(({ name, qty }) => `${name} ×${quantityText(qty)}`).join(', ')}`,
        detail: `${posSaleCustomerName(shop, sale)} (${sale.mode})`,
        change: -sumOf(lines, ({ qty }) => qty),
      }
    })
  const movements = listAgencyRecords(shop, stockMovements)
    .filter(({ item_id }) => isMeant(item_id))
    .map(
      ({ uid, created_at, created_by, item_id, reason, qty }): StockHistoryRow => ({
        uid,
        when: created_at,
        kind: 'ADJ',
        title: `${findRecord(shop, inventoryItems, item_id)?.name ?? 'Item'} — ${reason}`,
        detail: created_by,
        change: qty,
      }),
    )
  return [...sales, ...buys, ...movements].sort((a, b) => b.when.localeCompare(a.when)).slice(0, most)
}

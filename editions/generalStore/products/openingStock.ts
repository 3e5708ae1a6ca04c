import { roundMoney } from '#core/formats/rounding.ts'
import type { ProductEntry } from '#core/products/saveProduct.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'

/** Where the first stock of a new product or article comes from. */
export interface OpeningStock {
  /** bought just now from a supplier; else it was in the shop before */
  isPurchase: boolean
  supplier: string
  /** the supplier's own bill number */
  billNo: string
  payment: 'all' | 'none' | 'part'
  /** the typed amount of a part payment */
  paid: string
  /** how it is paid, `cash` or `bank` */
  method: string
}

export const openingStock: OpeningStock = {
  isPurchase: false,
  supplier: '',
  billNo: '',
  payment: 'none',
  paid: '',
  method: 'cash',
}

/** What is paid at once of a bill of this total. */
export function paidNow({ payment, paid }: OpeningStock, total: number): number {
  return roundMoney(payment === 'part' ? numberIn(paid) : payment === 'all' ? total : 0)
}

/** What is missing for a purchase bill, if anything. */
export function openingStockProblem(
  entry: OpeningStock,
  quantity: number,
  total: number,
): { field: 'stock' | 'purchase' | 'supplier'; text: string } | undefined {
  if (!entry.isPurchase) return undefined
  if (quantity <= 0) return { field: 'stock', text: 'Purchase bill ke liye stock likhein' }
  if (total <= 0) return { field: 'purchase', text: 'Purchase bill ke liye khareed rate likhein' }
  if (!entry.supplier.trim()) return { field: 'supplier', text: 'Supplier ka naam likhein' }
  return undefined
}

/** The purchase bill that brings the stock in; none for what was in the shop before. */
export function openingPurchase(entry: OpeningStock, total: number, uid: string): ProductEntry['purchase'] {
  const { isPurchase, supplier, billNo, method } = entry
  const texts = { supplierName: supplier.trim(), ref: billNo.trim(), method }
  return isPurchase ? { uid, ...texts, paid: paidNow(entry, total) } : undefined
}

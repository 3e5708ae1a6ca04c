import { type DocOf, docFamily, oldestFirst } from '../database/documents/docFamily.ts'
import { type Field, flag, listOf, looseDecimal, text } from '../database/field.ts'
import { roundMoney, roundTo3Decimals } from '../formats/rounding.ts'
import { sumOf } from '../formats/sumOf.ts'
import { isUsablePack, type ProductPack } from '../products/productPack.ts'
import type { ShopController } from '../shop/ShopController.ts'

/**
 * `bill` goods bought, `return` goods sent back, `amount` a bill of an amount without lines, `imei` phones or laptops
 * taken in one by one, `svc` a service cost.
 */
export type PurchaseKind = 'bill' | 'return' | 'amount' | 'imei' | 'svc'

const kind: Field<PurchaseKind> = {
  read: (value) => (['return', 'amount', 'imei', 'svc'] as const).find((known) => known === value) ?? 'bill',
}

const purchaseLine = {
  /** the product's uid */
  u: text(),
  n: text(),
  /** quantity in loose units; negative when the goods went back */
  q: looseDecimal(),
  /** rate of one loose unit */
  r: looseDecimal(),
  /** the pack's name when the goods were counted in packs, and how many there were */
  p: text(),
  pq: looseDecimal(),
}

export const purchaseBills = docFamily(
  'offers',
  'pb_',
  {
    kind,
    /** the supplier's own bill number */
    ref: text(),
    supplierUid: text(),
    supplierName: text(),
    at: looseDecimal(),
    lines: listOf(purchaseLine),
    /** negative for a return */
    total: looseDecimal(),
    /** paid with the bill; for a return the cash that came back, negative */
    paid: looseDecimal(),
    /** "bank" when that did not pass through the drawer */
    method: text('cash'),
    note: text(),
    deleted: flag(),
  },
  { onRestore: 'keep', load: 'history', order: oldestFirst('at'), deletion: 'mark' },
)

export type PurchaseBill = DocOf<typeof purchaseBills>
export type PurchaseLine = PurchaseBill['lines'][number]

/** What one line comes to: quantity times rate, not rounded. */
const purchaseLineAmount = (line: Pick<PurchaseLine, 'q' | 'r'>): number => line.q * line.r

export const purchaseTotal = (lines: readonly Pick<PurchaseLine, 'q' | 'r'>[]): number =>
  roundMoney(sumOf(lines, (line) => purchaseLineAmount(line)))

/** What a bill adds to the supplier's balance; negative for a return. */
export const purchaseDue = (bill: Pick<PurchaseBill, 'total' | 'paid'>): number => roundMoney(bill.total - bill.paid)

/** Who sold or got back the goods, by his name of today; empty where nobody was named. */
export const supplierNow = (shop: ShopController, bill: Pick<PurchaseBill, 'supplierUid' | 'supplierName'>): string =>
  shop.suppliers.byUid(bill.supplierUid)?.name || bill.supplierName

/** A typed line as it is stored. Goods counted in packs become loose units at the rate of one unit. */
export function purchaseLineOf(
  product: { uid: string; name: string },
  quantity: number,
  rate: number,
  pack?: ProductPack,
): PurchaseLine {
  const line = { u: product.uid, n: product.name }
  if (!isUsablePack(pack)) return { ...line, q: roundTo3Decimals(quantity), r: rate, p: '', pq: 0 }
  return { ...line, q: roundTo3Decimals(quantity * pack.size), r: rate / pack.size, p: pack.name, pq: quantity }
}

import type { Doc, DocFamily } from '../../database/documents/docFamily.ts'
import { liveDoc } from '../../database/documents/documents.ts'
import { liveDocs } from '../../database/documents/familyDocs.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { sumOf, sumsBy } from '../../formats/sumOf.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { kinds, readBusinessType } from '../../kinds.ts'
import { type Product, products } from '../../products/product.ts'
import { extras } from '../../products/productExtras.ts'
import { packs, packUid } from '../../products/productPack.ts'
import { garmentVariants } from '../../products/variants.ts'
import type { ImeiRecord } from '../../serials/imeiRecord.ts'
import { unitsOfItem } from '../../serials/imeiUnits.ts'
import { markedToday } from '../../serials/unitRates.ts'
import { shopProfiles } from '../../shop/shopProfile.ts'
import { shopSettings, shopSettingsUid } from '../../shop/shopSettings.ts'
import { billAddOns, billAddOnsUid } from '../billAddOns.ts'
import { type BillLine, linesTotal } from '../billLine.ts'
import { discountShare, lineShownName } from '../cart/cartLine.ts'
import { type NamedAmount, sumOfAmounts } from '../namedAmount.ts'
import { type Offer, offers } from '../offers/offer.ts'
import { additionsOf, type Sale, type SaleItem } from '../sale.ts'
import { saleExtras, saleExtrasUid } from '../saleExtras.ts'

/** What an exchange reads of the shop: on the page from its lists, in an operation from the database. */
export interface ExchangeRecords {
  doc<V>(family: DocFamily<V>, uid: string): Doc<V> | undefined
  product(line: ProductKey): Product | undefined
  offers(): readonly Offer[]
  now: number
}

type ProductKey = Pick<SaleItem, 'productId' | 'productUid'>

export const recordsIn = (tx: Tx): ExchangeRecords => ({
  doc: (family, uid) => liveDoc(tx, family, uid),
  product: ({ productUid, productId }) =>
    productUid ? tx.find(products, 'uid', productUid) : tx.get(products, productId),
  offers: () => liveDocs(tx, offers),
  now: tx.now,
})

/** What the price of a line depends on beside its rate. */
export interface Goods {
  product?: Product
  /** its rate today, or when it was deleted */
  price?: number
  category: string
  /** the garment article; empty for other goods */
  article: string
  taxPercent: number
}

/** A product that was deleted since has left its GST behind, and a garment its article and rate. */
export function goodsOf(records: ExchangeRecords, line: ProductKey): Goods {
  const product = records.product(line)
  const uid = product?.uid ?? line.productUid
  const variant = records.doc(garmentVariants, uid)
  return {
    product,
    price: product?.salePrice ?? (variant?.lastPrice || undefined),
    category: product?.category ?? '',
    article: variant?.article.trim() ?? '',
    taxPercent: Math.max(records.doc(extras, `px_${uid}`)?.gst ?? 0, 0),
  }
}

/** GST is added only where the counter has it and the shop has switched it on. */
export function chargesTax(records: ExchangeRecords): boolean {
  const kind = readBusinessType(records.doc(shopProfiles, 'main')?.businessType) ?? 'general'
  return kinds[kind].hasFullCounter && (records.doc(shopSettings, shopSettingsUid)?.gstOn ?? false)
}

export interface SoldLine extends Goods {
  item: SaleItem
  /** what its phone or laptop was marked with, whatever was paid; 0 where the rate of its model holds */
  unitPrice: number
  /** the part of its price that was taken off, from 0 to 1 */
  discountShare: number
  /** its part of the bill's GST */
  gst: number
  /** the line's name when only so much of it stays: that of a carton line counts its cartons */
  nameFor(quantity: number): string
}

/** A stored bill, with what was paid for each line of it. */
export interface SoldBill {
  sale: Pick<Sale, 'grandTotal' | 'amountPaid'>
  lines: readonly SoldLine[]
  /** delivery and the like, which stay when goods come back */
  charges: readonly NamedAmount[]
}

/** `units` are the phones or laptops that the bill sold. */
export function readSoldBill(
  records: ExchangeRecords,
  sale: Sale,
  items: readonly SaleItem[],
  units: readonly ImeiRecord[],
): SoldBill {
  const addOns = records.doc(billAddOns, billAddOnsUid(sale.uid))
  const additions = additionsOf(sale)
  const gst = Math.min(addOns?.gst ?? 0, additions)
  const charged = roundMoney(additions - gst)
  const named = addOns?.charges ?? []
  const goods = items.map((item) => goodsOf(records, item))
  const discounts = discountShares(sale, items, records.doc(saleExtras, saleExtrasUid(sale.uid))?.discountOn ?? {})
  const taxes = taxShares(items, goods, discounts)
  return {
    sale,
    lines: items.map((item, at) => ({
      ...goods[at],
      item,
      unitPrice: ownPrice(item, unitsOfItem(units, item)[0], goods[at].product),
      discountShare: discounts[at],
      gst: gst * taxes[at],
      nameFor: namesOf(records, item, goods[at].product),
    })),
    charges: sumOfAmounts(named) === charged ? named : [{ n: 'Charges', a: charged }],
  }
}

const ownPrice = ({ salePrice }: SaleItem, unit?: ImeiRecord, model?: Product): number =>
  !unit || unit.atModelRate ? 0 : markedToday(unit, model) || salePrice

/** What the goods' own offers took off each line, and of what then was left the rest of the discount, alike on all. */
export function discountShares(
  { discountAmount }: Sale,
  items: readonly SaleItem[],
  discountOn: Readonly<Record<string, number>>,
): number[] {
  const prices = sumsBy(items.map(({ productUid, totalPrice }) => [productUid, totalPrice]))
  const own = items.map(({ productUid }) => discountShare(prices[productUid], discountOn[productUid] ?? 0))
  const given = sumOf(items.keys(), (at) => items[at].totalPrice * own[at])
  const rest = discountShare(linesTotal(items) - given, discountAmount - given)
  return own.map((share) => share + (1 - share) * rest)
}

/**
 * Which part of the GST is on each line, by what was paid for it, or by its price where all taxed goods were free: alike on all
 * when no product has a percentage any more.
 */
function taxShares(items: readonly SaleItem[], goods: readonly Goods[], discounts: readonly number[]): number[] {
  const hasPercents = goods.some(({ taxPercent }) => taxPercent > 0)
  const prices = items.map(({ totalPrice }, at) => totalPrice * (hasPercents ? goods[at].taxPercent : 1))
  const paid = prices.map((price, at) => price * (1 - discounts[at]))
  const taxed = isPositive(sumOf(paid, (amount) => amount)) ? paid : prices
  const all = sumOf(taxed, (amount) => amount)
  return taxed.map((amount) => (all > 0 ? amount / all : 0))
}

function namesOf(records: ExchangeRecords, item: SaleItem, product?: Product): SoldLine['nameFor'] {
  const pack = product && records.doc(packs, packUid(product.uid))
  const named = (quantity: number) => product && lineShownName({ product, quantity, wholesale: false, pack })
  const isPack = pack !== undefined && named(item.quantity) === item.productName
  return (quantity) => (isPack && named(quantity)) || item.productName
}

/** A line with what was taken off it and the GST on it. */
export interface PaidLine {
  line: BillLine
  discount: number
  gst: number
}

/** So much of a sold line, at what was paid for it. */
export function partOfSold({ item, discountShare, gst, nameFor }: SoldLine, quantity: number): PaidLine {
  const { productId, productUid, salePrice, purchasePrice } = item
  const totalPrice =
    quantity >= item.quantity ? item.totalPrice : roundMoney((item.totalPrice * quantity) / item.quantity)
  return {
    line: { productId, productUid, productName: nameFor(quantity), quantity, salePrice, purchasePrice, totalPrice },
    discount: totalPrice * discountShare,
    gst: (gst * quantity) / item.quantity,
  }
}

/** What was paid for the lines, with their GST. */
export const paidFor = (lines: Iterable<PaidLine>): number =>
  roundMoney(sumOf(lines, ({ line, discount, gst }) => line.totalPrice - discount + gst))

export const paidForUnit = (line: SoldLine): number =>
  line.item.quantity > 0 ? roundMoney(paidFor([partOfSold(line, line.item.quantity)]) / line.item.quantity) : 0

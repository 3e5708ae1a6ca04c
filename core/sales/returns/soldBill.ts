import type { Doc, DocFamily } from '../../database/documents/docFamily.ts'
import { liveDoc } from '../../database/documents/documents.ts'
import { liveDocs } from '../../database/documents/familyDocs.ts'
import type { Tx } from '../../database/Tx.ts'
import { roundMoney } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { sameName } from '../../formats/texts.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { kinds, readBusinessType } from '../../kinds.ts'
import { type Product, products } from '../../products/product.ts'
import { extras } from '../../products/productExtras.ts'
import { packs } from '../../products/productPack.ts'
import { garmentVariants, variantName } from '../../products/variants.ts'
import type { ImeiRecord } from '../../serials/imeiRecord.ts'
import { unitsOfItem } from '../../serials/imeiUnits.ts'
import { shopProfiles } from '../../shop/shopProfile.ts'
import { shopSettings, shopSettingsUid } from '../../shop/shopSettings.ts'
import { billAddOns, billAddOnsUid } from '../billAddOns.ts'
import { discountShare, lineShownName } from '../cart/cartLine.ts'
import { type NamedAmount, sumOfAmounts } from '../namedAmount.ts'
import { type Offer, type OfferRule, offers } from '../offers/offer.ts'
import { bestOffers, covers } from '../offers/offerDiscount.ts'
import { additionsOf, type Sale, type SaleItem } from '../sale.ts'
import { type SaleExtras, saleExtras, saleExtrasUid } from '../saleExtras.ts'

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
  category: string
  /** the garment article; empty for other goods */
  article: string
  taxPercent: number
}

export function goodsOf(records: ExchangeRecords, line: ProductKey): Goods {
  const product = records.product(line)
  const uid = product?.uid ?? ''
  return {
    product,
    category: product?.category ?? '',
    article: records.doc(garmentVariants, uid)?.article.trim() ?? '',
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
  /** what its phone or laptop was marked with, whatever was paid; 0 without a price of its own */
  unitPrice: number
  /** the category and the name by which the bill's offers know the article: it may have others today */
  category: string
  soldAs: string
  /** sold at a rate of its own, so the bill's offers left it out */
  hasNoOffer: boolean
  /** the line's name when only so much of it stays: that of a carton line counts its cartons */
  nameFor(quantity: number): string
}

/** A stored bill, with all that decides what its goods are worth when some of them come back. */
export interface SoldBill {
  sale: Pick<Sale, 'totalAmount' | 'discountAmount' | 'grandTotal' | 'amountPaid'>
  lines: readonly SoldLine[]
  /** what gave the discount; none when somebody typed it */
  rules: readonly OfferRule[]
  /** delivery and the like, which stay when goods come back */
  charges: readonly NamedAmount[]
  gst: number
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
  const extras = records.doc(saleExtras, saleExtrasUid(sale.uid))
  return {
    sale,
    lines: items.map((item) => soldLine(records, item, extras, units)),
    rules: extras?.offerRules ?? [],
    charges: sumOfAmounts(named) === charged ? named : [{ n: 'Charges', a: charged }],
    gst,
  }
}

function soldLine(
  records: ExchangeRecords,
  item: SaleItem,
  extras: SaleExtras | undefined,
  units: readonly ImeiRecord[],
): SoldLine {
  const goods = goodsOf(records, item)
  const offered = extras?.offerRules.flatMap(({ articles }) => articles) ?? []
  const { product } = goods
  const variant = records.doc(garmentVariants, product?.uid ?? '')
  const nameOf = (article: string) => variant && variantName(article, variant.color, variant.size)
  const pack = product && records.doc(packs, `pk_${product.uid}`)
  const named = (quantity: number) => product && lineShownName({ product, quantity, wholesale: false, pack })
  const isPack = pack !== undefined && named(item.quantity) === item.productName
  return {
    ...goods,
    category: extras?.offerIn[item.productUid] ?? goods.category,
    item,
    unitPrice: unitsOfItem(units, item)[0]?.salePrice ?? 0,
    soldAs: offered.find((article) => sameName(nameOf(article) ?? '', item.productName)) ?? goods.article,
    hasNoOffer: extras?.offerWithout.includes(item.productUid) ?? false,
    nameFor: (quantity) => (isPack && named(quantity)) || item.productName,
  }
}

export const offerLine = ({ item, category, soldAs, hasNoOffer }: SoldLine, quantity: number) => ({
  category,
  article: soldAs,
  rate: item.quantity > 0 ? item.totalPrice / item.quantity : 0,
  quantity: hasNoOffer ? 0 : quantity,
})

/** Whether an offer of the bill covers the line. */
export const isOnOffer = ({ rules }: SoldBill, line: SoldLine): boolean =>
  !line.hasNoOffer && rules.some((rule) => covers(rule, offerLine(line, 1)))

/** The part of a line's total that so much of it takes, to the paisa. */
export const totalFor = ({ totalPrice, quantity }: SaleItem, part: number): number =>
  part >= quantity ? totalPrice : roundMoney((totalPrice * part) / quantity)

export interface Worth {
  subtotal: number
  discount: number
  gst: number
}

export const netOf = ({ subtotal, discount, gst }: Worth): number => roundMoney(subtotal - discount + gst)

/**
 * What was paid for the goods of a bill, if only so much of each line had been bought: an offer is worked out again, while a
 * typed discount and the GST are shared by value.
 */
export function worthOf(bill: SoldBill, quantityOf: (line: SoldLine) => number): Worth {
  const { sale, lines, rules } = bill
  const subtotal = roundMoney(sumOf(lines, (line) => totalFor(line.item, quantityOf(line))))
  if (lines.every((line) => quantityOf(line) >= line.item.quantity)) {
    return { subtotal, discount: sale.discountAmount, gst: bill.gst }
  }
  if (subtotal <= 0) return { subtotal, discount: 0, gst: 0 }
  const offersOn = (quantityOf: (line: SoldLine) => number) =>
    bestOffers(
      rules,
      lines.map((line) => offerLine(line, quantityOf(line))),
    )
  const had = offersOn(({ item }) => item.quantity)
  const has = offersOn(quantityOf)
  const goneOf = (line: SoldLine) => line.item.totalPrice - totalFor(line.item, quantityOf(line))
  // with one of "buy 2, get 2" gone, the other three would cost more than all four did
  const byOffers = sumOf([...Map.groupBy(lines.keys(), (at) => had[at].offer).values()], (group) =>
    Math.max(
      sumOf(group, (at) => has[at].amount),
      sumOf(group, (at) => had[at].amount - goneOf(lines[at])),
    ),
  )
  // typed or rounded off, or given by an exchange beside the offers; below 0 it gave less than they do on all its goods
  const more = roundMoney(sale.discountAmount - roundMoney(sumOf(had, ({ amount }) => amount)))
  const rest = isPositive(more) ? more * (subtotal / sale.totalAmount) : more
  // nobody pays for bringing back what was free
  const given = Math.max(byOffers + rest, sale.discountAmount - sumOf(lines, goneOf), 0)
  // with the cheapest gone, a dearer one would be free
  const discount = Math.min(roundMoney(given), subtotal, sale.discountAmount)
  const taxed = taxedPart(lines, quantityOf) * (1 - discountShare(subtotal, discount))
  const allTaxed =
    taxedPart(lines, (line) => line.item.quantity) * (1 - discountShare(sale.totalAmount, sale.discountAmount))
  // the discount on what comes back had lowered the GST on the rest, too: that stays as it was paid
  return { subtotal, discount, gst: allTaxed > 0 ? Math.min(roundMoney((bill.gst * taxed) / allTaxed), bill.gst) : 0 }
}

/** By how much each line shares in the GST; by its price alone when no product has a percentage any more. */
function taxedPart(lines: readonly SoldLine[], quantityOf: (line: SoldLine) => number): number {
  const hasPercents = lines.some((line) => line.taxPercent > 0)
  return sumOf(lines, (line) => totalFor(line.item, quantityOf(line)) * (hasPercents ? line.taxPercent : 1))
}

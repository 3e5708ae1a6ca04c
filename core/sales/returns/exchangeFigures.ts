import { roundMoney, roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf, sumsBy } from '../../formats/sumOf.ts'
import { sameName } from '../../formats/texts.ts'
import { isPositive } from '../../formats/tolerances.ts'
import { imeiUnits } from '../../serials/imeiRecord.ts'
import { type BillLine, linesCost, linesTotal, partOfLine } from '../billLine.ts'
import { discountShare } from '../cart/cartLine.ts'
import { type NamedAmount, sumOfAmounts } from '../namedAmount.ts'
import { computeOfferDiscount } from '../offers/offerDiscount.ts'
import {
  chargesTax,
  type ExchangeRecords,
  type Goods,
  goodsOf,
  type PaidLine,
  paidFor,
  partOfSold,
  type SoldBill,
  type SoldLine,
} from './soldBill.ts'

export interface ExchangeChoice {
  /** how much of each line comes back, by the line's id */
  returned: Readonly<Record<number, number>>
  newLines: readonly BillLine[]
  /** uids of new goods at a rate of their own, to which no offer is added */
  offerWithout?: readonly string[]
  /** the difference goes on the customer's khata, less what is paid now */
  onKhata: boolean
  paidNow: number
  /** what the customer has paid of the old bill's udhaar since: it lies in his khata, and he pays so much less */
  paidSince?: number
}

/** The bill that takes the old one's place. */
export interface ExchangeBill {
  lines: readonly BillLine[]
  charges: readonly NamedAmount[]
  /** titles of today's offers on the new goods */
  offers: readonly string[]
  subtotal: number
  discount: number
  /** the same by the product's uid */
  discountOn: Readonly<Record<string, number>>
  gst: number
  grandTotal: number
  cost: number
}

export interface ExchangeFigures {
  /** the lines that the customer keeps, by the id of the old line */
  kept: ReadonlyMap<number, BillLine>
  /** whether anything comes back or is taken new */
  isChosen: boolean
  returnedValue: number
  keptValue: number
  newValue: number
  /** what is paid for the new goods, by the product's uid */
  newPrices: Readonly<Record<string, number>>
  /** delivery and the like: paid once, and not given back */
  charges: number
  bill: ExchangeBill
  /** what the customer has to pay, or gets back */
  toPay: number
  refund: number
  paidNow: number
  /** what counts as paid on the new bill */
  amountPaid: number
  balanceDue: number
}

/** Where everything comes back, no bill takes the old one's place. Charges that stay need one too. */
export const endsBill = ({ lines, grandTotal }: ExchangeBill): boolean => lines.length === 0 && !isPositive(grandTotal)

/** All figures of an exchange against a bill: what the screen shows and what is stored. */
export function exchangeFigures(records: ExchangeRecords, old: SoldBill, choice: ExchangeChoice): ExchangeFigures {
  const back = new Map(old.lines.map((line) => [line, returnedQuantity(line, choice)]))
  const kept = old.lines.flatMap((line) => {
    const quantity = roundTo3Decimals(line.item.quantity - back.get(line)!)
    return quantity > 0 ? { id: line.item.id, ...partOfSold(line, quantity) } : []
  })
  const isChosen = choice.newLines.length > 0 || sumOf(back.values(), (quantity) => quantity) > 0
  const { swaps, fresh } = findSwaps(records, back, choice.newLines)
  const { lines, offers } = atTodaysPrice(records, fresh, choice.offerWithout)
  const bill = newBill(old, [...kept, ...swaps, ...lines], offers)
  const charges = sumOfAmounts(old.charges)
  const { amountPaid: paid } = old.sale
  const toPay = isChosen ? Math.max(roundMoney(bill.grandTotal - paid), 0) : 0
  const owed = Math.max(roundMoney(toPay - (choice.paidSince ?? 0)), 0)
  const paidNow = choice.onKhata ? Math.min(Math.max(roundMoney(choice.paidNow), 0), owed) : owed
  const amountPaid = roundMoney(bill.grandTotal - toPay + paidNow)
  const keptValue = paidFor(kept)
  return {
    kept: new Map(kept.map(({ id, line }) => [id, line])),
    isChosen,
    returnedValue: roundMoney(old.sale.grandTotal - charges - keptValue),
    keptValue,
    newValue: roundMoney(bill.grandTotal - charges - keptValue),
    newPrices: sumsBy([...swaps, ...lines].map((paid) => [paid.line.productUid, paidFor([paid])])),
    charges,
    bill,
    toPay,
    refund: isChosen ? Math.max(roundMoney(paid - bill.grandTotal), 0) : 0,
    paidNow,
    amountPaid,
    balanceDue: Math.max(roundMoney(bill.grandTotal - amountPaid), 0),
  }
}

const returnedQuantity = ({ item }: SoldLine, { returned }: Pick<ExchangeChoice, 'returned'>): number =>
  Math.min(Math.max(roundTo3Decimals(returned[item.id] ?? 0), 0), item.quantity)

/** Finds what is taken for goods that came back, of the same article or the very same product. */
function findSwaps(records: ExchangeRecords, back: ReadonlyMap<SoldLine, number>, newLines: readonly BillLine[]) {
  const free = new Map(back)
  const swaps: PaidLine[] = []
  const fresh: BillLine[] = []
  for (const line of newLines) {
    const goods = goodsOf(records, line)
    const isSame = ({ product }: SoldLine) => product !== undefined && product.id === goods.product?.id
    const isSameArticle = ({ article }: SoldLine) => article !== '' && sameName(article, goods.article)
    const old = [...back.keys()]
    let used = 0
    for (const sold of [...old.filter(isSame), ...old.filter(isSameArticle)]) {
      const quantity = Math.min(free.get(sold)!, roundTo3Decimals(line.quantity - used))
      if (quantity <= 0) continue
      free.set(sold, roundTo3Decimals(free.get(sold)! - quantity))
      swaps.push(takenFor(records, sold, partOfLine(line, used, quantity), goods))
      used = roundTo3Decimals(used + quantity)
    }
    if (used < line.quantity) fresh.push(partOfLine(line, used, roundTo3Decimals(line.quantity - used)))
  }
  return { swaps, fresh }
}

/** Costs what was paid for the other and the difference of today's prices. A cheaper one has so much less of the discount. */
function takenFor(records: ExchangeRecords, sold: SoldLine, line: BillLine, goods: Goods): PaidLine {
  const had = partOfSold(sold, line.quantity)
  const { dearer, offered } = differenceToday(records, sold, line, goods)
  const totalPrice = Math.max(roundMoney(had.line.totalPrice + dearer), 0)
  const discount = dearer < offered ? totalPrice * sold.discountShare : Math.max(had.discount + offered, 0)
  const added = totalPrice - discount - (had.line.totalPrice - had.discount)
  return {
    line: { ...line, salePrice: roundMoney(totalPrice / line.quantity), totalPrice, atModelRate: !sold.unitPrice },
    discount,
    // the other may have been sold before there was GST on it
    gst: Math.max(had.gst + (added * taxToday(records, goods)) / 100, 0),
  }
}

/**
 * By how much the line is marked dearer today than what came back for it, and how much more the offers take off it. Phones and
 * laptops are compared as the first was sold: by their own prices, or by the rates of their models. A size that was deleted
 * since had the category of the other.
 */
function differenceToday(records: ExchangeRecords, sold: SoldLine, { quantity, units }: BillLine, goods: Goods) {
  const unit = sold.unitPrice > 0 && units?.[0] ? records.doc(imeiUnits, units[0]) : undefined
  const price = unit?.salePrice || (goods.price ?? 0)
  const oldPrice = sold.unitPrice || (sold.price ?? sold.item.salePrice)
  const offerOn = ({ category, article }: Goods, rate: number) =>
    computeOfferDiscount(records.offers(), [{ category, article, rate, quantity }], records.now).discount
  return {
    dearer: (price - oldPrice) * quantity,
    offered: offerOn(goods, price) - offerOn(sold.product ? sold : goods, oldPrice),
  }
}

/** New goods with today's offers and GST, but no offer on those in `without`. */
function atTodaysPrice(records: ExchangeRecords, fresh: readonly BillLine[], without: ExchangeChoice['offerWithout']) {
  const goods = fresh.map((line) => goodsOf(records, line))
  const offered = fresh.map(({ productUid, salePrice, quantity }, at) => ({
    ...goods[at],
    rate: salePrice,
    quantity: without?.includes(productUid) ? 0 : quantity,
  }))
  const { amounts, discount, titles } = computeOfferDiscount(records.offers(), offered, records.now)
  // as at the counter, the GST is on what the discount leaves of all of them alike
  const left = 1 - discountShare(linesTotal(fresh), discount)
  const lines = fresh.map((line, at): PaidLine => {
    const gst = (line.totalPrice * left * taxToday(records, goods[at])) / 100
    return { line, discount: amounts[at] ?? 0, gst }
  })
  return { lines, offers: titles }
}

const taxToday = (records: ExchangeRecords, { taxPercent }: Goods): number => (chargesTax(records) ? taxPercent : 0)

function newBill({ charges }: SoldBill, paid: readonly PaidLine[], offers: readonly string[]): ExchangeBill {
  const lines = paid.map(({ line }) => line)
  const subtotal = linesTotal(lines)
  const discount = roundMoney(sumOf(paid, (line) => line.discount))
  const gst = roundMoney(sumOf(paid, (line) => line.gst))
  return {
    ...{ lines, charges, offers, subtotal, discount, gst },
    discountOn: sumsBy(paid.map(({ line, discount }) => [line.productUid, discount])),
    grandTotal: roundMoney(subtotal - discount + gst + sumOfAmounts(charges)),
    cost: linesCost(lines),
  }
}

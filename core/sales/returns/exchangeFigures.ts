import { roundMoney, roundTo3Decimals } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { sameName } from '../../formats/texts.ts'
import { imeiUnits } from '../../serials/imeiRecord.ts'
import { type BillLine, linesCost, linesTotal, partOfLine } from '../billLine.ts'
import { discountShare } from '../cart/cartLine.ts'
import { type NamedAmount, sumOfAmounts } from '../namedAmount.ts'
import { isRunning, isSameRule } from '../offers/offer.ts'
import {
  computeOfferDiscount,
  covers,
  discountByRules,
  noOffer,
  type OfferLine,
  type OfferResult,
} from '../offers/offerDiscount.ts'
import {
  chargesTax,
  type ExchangeRecords,
  goodsOf,
  isOnOffer,
  netOf,
  offerLine,
  type SoldBill,
  type SoldLine,
  totalFor,
  type Worth,
  worthOf,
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
}

/** The bill that takes the old one's place. */
export interface ExchangeBill extends Worth {
  lines: readonly BillLine[]
  charges: readonly NamedAmount[]
  /** what today's offers gave on the new goods */
  offer: OfferResult
  /** uids of the goods that its offers leave out */
  offerWithout: readonly string[]
  /** and the categories in which they find them */
  offerIn: Readonly<Record<string, string>>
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

/** All figures of an exchange against a bill: what the screen shows and what is stored. */
export function exchangeFigures(records: ExchangeRecords, old: SoldBill, choice: ExchangeChoice): ExchangeFigures {
  const back = (line: SoldLine) => returnedQuantity(line, choice)
  const staysOf = (line: SoldLine) => roundTo3Decimals(line.item.quantity - back(line))
  const { swaps, fresh } = findSwaps(records, old.lines, choice)
  const swappedOf = (line: SoldLine) => sumOf(swaps, (swap) => (swap.old === line ? swap.taken.quantity : 0))

  const kept = new Map(
    old.lines.filter((line) => staysOf(line) > 0).map((line) => [line.item.id, keptLine(line, staysOf(line))]),
  )
  const lines = [...kept.values(), ...swaps.map(({ taken }) => taken), ...fresh]
  const charges = sumOfAmounts(old.charges)
  const paidFor = (line: SoldLine) => staysOf(line) + swappedOf(line)
  const stays = worthOf(old, paidFor)
  const bill = newBill(records, { old, lines, paidFor, stays, swaps, fresh, without: choice.offerWithout })
  const { amountPaid: paid } = old.sale
  const isChosen = choice.newLines.length > 0 || old.lines.some((line) => back(line) > 0)
  const toPay = isChosen ? Math.max(roundMoney(bill.grandTotal - paid), 0) : 0
  const paidNow = choice.onKhata ? Math.min(Math.max(roundMoney(choice.paidNow), 0), toPay) : toPay
  const amountPaid = roundMoney(bill.grandTotal - toPay + paidNow)
  const keptValue = netOf(worthOf(old, staysOf))
  return {
    kept,
    isChosen,
    returnedValue: roundMoney(netOf(worthOf(old, (line) => line.item.quantity)) - keptValue),
    keptValue,
    newValue: roundMoney(bill.grandTotal - charges - keptValue),
    charges,
    bill,
    toPay,
    refund: isChosen ? Math.max(roundMoney(paid - bill.grandTotal), 0) : 0,
    paidNow,
    amountPaid,
    balanceDue: Math.max(roundMoney(bill.grandTotal - amountPaid), 0),
  }
}

/** What was paid for one unit of a line, on average: the last of several may have been free. */
export function paidForUnit(old: SoldBill, line: SoldLine): number {
  const all = netOf(worthOf(old, ({ item }) => item.quantity))
  const others = netOf(worthOf(old, (other) => (other === line ? 0 : other.item.quantity)))
  return line.item.quantity > 0 ? roundMoney((all - others) / line.item.quantity) : 0
}

const returnedQuantity = ({ item }: SoldLine, { returned }: Pick<ExchangeChoice, 'returned'>): number =>
  Math.min(Math.max(roundTo3Decimals(returned[item.id] ?? 0), 0), item.quantity)

/**
 * Goods taken for some that came back, of the same article or the very same product. Phones and laptops are compared by their
 * own prices: one that had none, as after a trade-in, says nothing about the next.
 */
interface Swap {
  old: SoldLine
  /** at the old line's rate and today's difference of the two */
  taken: BillLine
  difference: number
  taxPercent: number
}

function findSwaps(records: ExchangeRecords, old: readonly SoldLine[], choice: ExchangeChoice) {
  const free = new Map(old.map((line) => [line, returnedQuantity(line, choice)]))
  const swaps: Swap[] = []
  const fresh: BillLine[] = []
  for (const line of choice.newLines) {
    const goods = goodsOf(records, line)
    const isSame = ({ product, unitPrice }: SoldLine) =>
      product !== undefined && product.id === goods.product?.id && (!line.units || unitPrice > 0)
    const isSameArticle = ({ article }: SoldLine) => article !== '' && sameName(article, goods.article)
    const ownPrice = line.units?.[0] && records.doc(imeiUnits, line.units[0])?.salePrice
    const price = ownPrice || (goods.product?.salePrice ?? 0)
    let used = 0
    for (const match of [isSame, isSameArticle]) {
      for (const sold of old.filter(match)) {
        const quantity = Math.min(free.get(sold)!, roundTo3Decimals(line.quantity - used))
        if (quantity <= 0) continue
        free.set(sold, roundTo3Decimals(free.get(sold)! - quantity))
        const wanted = price - (line.units ? sold.unitPrice : (sold.product?.salePrice ?? 0))
        const rate = sold.item.quantity > 0 ? sold.item.totalPrice / sold.item.quantity : 0
        const difference = sold.product ? Math.max(wanted, -rate) : 0
        const part = partOfLine(line, used, quantity)
        const totalPrice = roundMoney(totalFor(sold.item, quantity) + difference * quantity)
        swaps.push({
          old: sold,
          taken: { ...part, salePrice: roundMoney(rate + difference), totalPrice },
          difference: roundMoney(difference * quantity),
          taxPercent: goods.taxPercent,
        })
        used = roundTo3Decimals(used + quantity)
      }
    }
    if (used < line.quantity) fresh.push(partOfLine(line, used, roundTo3Decimals(line.quantity - used)))
  }
  return { swaps, fresh }
}

interface Parts {
  old: SoldBill
  lines: readonly BillLine[]
  /** how much of an old line stays, or was taken for some of it */
  paidFor: (line: SoldLine) => number
  stays: Worth
  swaps: readonly Swap[]
  fresh: readonly BillLine[]
  without: ExchangeChoice['offerWithout']
}

/** The goods that stay as they were paid for, and the new ones with today's offers and GST. */
function newBill(records: ExchangeRecords, { old, lines, paidFor, stays, swaps, fresh, without }: Parts): ExchangeBill {
  const { charges } = old
  const goods = fresh.map((line) => ({ line, ...goodsOf(records, line) }))
  const taken = goods.map(({ line, category, article }) => {
    const quantity = without?.includes(line.productUid) ? 0 : line.quantity
    return { category, article, rate: line.salePrice, quantity }
  })
  const alone = computeOfferDiscount(records.offers(), taken, records.now)
  const kept = afterSwaps(records, old, { paidFor, stays, swaps })
  const free = freeBesideKept(records, old, [...kept.lines, ...taken])
  const more = Math.min(roundMoney(free - kept.discount), linesTotal(fresh))
  const offer = more > alone.discount ? { ...noOffer, discount: more } : alone
  const left = 1 - discountShare(linesTotal(fresh), offer.discount)
  const tax = sumOf(goods, ({ line, taxPercent }) => line.totalPrice * left * taxPercent)
  const addedTax = sumOf([...swaps.entries()], ([at, swap]) => (swap.difference - kept.added[at]) * swap.taxPercent)
  // today's offers are not for what was sold without them; what is taken for other goods stands in their place
  const hadNone = (line: SoldLine) => !isOnOffer(old, line)
  const offered = new Set(old.lines.flatMap((line) => (hadNone(line) ? [] : line.item.productUid)))
  // nor are the old bill's for what is taken when they have ended
  const running = records.offers().filter((one) => isRunning(one, records.now))
  for (const [at, { line }] of goods.entries())
    if (running.some((one) => covers(one, taken[at]))) offered.add(line.productUid)
  const offerWithout = [
    ...old.lines.flatMap((line) => (hadNone(line) ? line.item.productUid : [])),
    ...swaps.flatMap((swap) => (hadNone(swap.old) ? swap.taken.productUid : [])),
    ...fresh.flatMap(({ productUid: uid }) => (without?.includes(uid) || !offered.has(uid) ? uid : [])),
  ]
  const offerIn = Object.fromEntries([
    ...goods.map(({ line, category }) => [line.productUid, category]),
    ...swaps.map((swap) => [swap.taken.productUid, swap.old.category]),
    ...old.lines.map(({ item, category }) => [item.productUid, category]),
  ])
  const subtotal = linesTotal(lines)
  const discount = roundMoney(kept.discount + offer.discount)
  // a size may have been sold before there was GST on it
  const gst = chargesTax(records) ? roundMoney(Math.max(stays.gst + addedTax / 100, 0) + tax / 100) : stays.gst
  return {
    ...{ lines, charges, offer, offerWithout, offerIn, subtotal, discount, gst },
    grandTotal: roundMoney(subtotal - discount + gst + sumOfAmounts(charges)),
    cost: linesCost(lines),
  }
}

/**
 * The goods that stay as offers see them once some are taken in another size, and the old bill's discount on them: what was not
 * paid does not come back. A dearer size has more of it only while its offers still run.
 */
function afterSwaps(
  records: ExchangeRecords,
  old: SoldBill,
  { paidFor, stays, swaps }: Pick<Parts, 'paidFor' | 'stays' | 'swaps'>,
) {
  const { rules, sale } = old
  const running = records.offers().filter((offer) => isRunning(offer, records.now))
  const stillRuns = rules.every((rule) => running.some((offer) => isSameRule(rule, offer)))
  const left = new Map(old.lines.map((line) => [line, paidFor(line)]))
  const taken: OfferLine[] = []
  const lines = () => [...[...left].map(([line, quantity]) => offerLine(line, quantity)), ...taken]
  let { discount } = stays
  // typed or rounded off: it stays with the goods, whatever their size
  const all = old.lines.map((line) => offerLine(line, line.item.quantity))
  const share = stays.subtotal / sale.totalAmount
  const beside = Math.max(sale.discountAmount - discountByRules(rules, all), 0) * share
  const added = swaps.map(({ old: line, taken: { quantity, totalPrice }, difference }) => {
    left.set(line, roundTo3Decimals(left.get(line)! - quantity))
    taken.push({ ...offerLine(line, quantity), rate: totalPrice / quantity })
    const had = discount
    const typed = had + Math.min(difference, 0) * discountShare(sale.totalAmount, sale.discountAmount)
    const given = rules.length > 0 ? discountByRules(rules, lines()) + beside : typed
    // no size costs less for being dearer, nor more for being cheaper
    if (difference < 0) discount = Math.max(Math.min(given, had), had + difference, 0)
    else if (stillRuns) discount = Math.min(Math.max(given, had), had + difference)
    return discount - had
  })
  return { lines: lines(), discount, added }
}

/**
 * What the old bill's own offers, if they still run, give on the goods that stay and the new ones together: who exchanges one
 * of "buy 2, get 1" has three again.
 */
function freeBesideKept(records: ExchangeRecords, old: SoldBill, lines: readonly OfferLine[]): number {
  const still = records.offers().filter((offer) => old.rules.some((rule) => isSameRule(rule, offer)))
  return computeOfferDiscount(still, lines, records.now).discount
}

const keptLine = (line: SoldLine, quantity: number): BillLine => ({
  productId: line.item.productId,
  productUid: line.item.productUid,
  productName: line.nameFor(quantity),
  quantity,
  salePrice: line.item.salePrice,
  purchasePrice: line.item.purchasePrice,
  totalPrice: totalFor(line.item, quantity),
})

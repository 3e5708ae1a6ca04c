import { roundMoney } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { sameName } from '../../formats/texts.ts'
import { discountShare } from '../cart/cartLine.ts'
import { isRunning, type Offer } from './offer.ts'

/** A cart line as offers see it. */
export interface OfferLine {
  category: string
  /** the garment article; empty for other goods */
  article: string
  rate: number
  quantity: number
}

export interface OfferResult {
  discount: number
  /** of the offers that gave it, each once */
  titles: readonly string[]
  /** what they take off each line */
  amounts: readonly number[]
}

interface Best {
  amount: number
  /** also of a unit that had to be paid so that another one is free */
  offer?: Offer
}

export const noOffer: OfferResult = { discount: 0, titles: [], amounts: [] }

/** The best discount that the running offers give on the lines. */
export function computeOfferDiscount(offers: readonly Offer[], lines: readonly OfferLine[], now: number): OfferResult {
  const running = offers.filter((offer) => isRunning(offer, now))
  if (running.length === 0 || lines.length === 0) return noOffer
  const best = lines.map((line) => bestSingleOffer(running, line))
  for (const offer of running) if (offer.kind === 'bxgy') giveFreeUnits(offer, lines, best)
  return {
    discount: roundMoney(sumOf(best, ({ amount }) => amount)),
    titles: [...new Set(best.flatMap(({ amount, offer }) => (amount > 0 && offer ? offer.title : [])))],
    amounts: lineDiscounts(lines, best),
  }
}

/** Of "buy 2, get 1" none is free: all three cost two thirds. */
function lineDiscounts(lines: readonly OfferLine[], best: readonly Best[]): number[] {
  const amounts = best.map(({ amount }) => amount)
  const priceOf = (at: number) => lines[at].rate * lines[at].quantity
  for (const [offer, group] of Map.groupBy(best.keys(), (at) => best[at].offer)) {
    if (offer?.kind !== 'bxgy') continue
    const share = discountShare(
      sumOf(group, priceOf),
      sumOf(group, (at) => amounts[at]),
    )
    for (const at of group) amounts[at] = share * priceOf(at)
  }
  return amounts
}

function covers(offer: Offer, line: OfferLine): boolean {
  if (offer.articles.length > 0) return offer.articles.some((article) => sameName(article, line.article))
  return offer.category === '' || sameName(offer.category, line.category)
}

function bestSingleOffer(offers: readonly Offer[], line: OfferLine): Best {
  let best: Best = { amount: 0 }
  for (const offer of offers) {
    if (offer.kind === 'bxgy' || !covers(offer, line)) continue
    const amount =
      offer.kind === 'fixed'
        ? Math.max(line.rate - offer.fixedPrice, 0) * line.quantity
        : (line.rate * line.quantity * Math.min(offer.percent, 100)) / 100
    if (amount > best.amount) best = { amount, offer }
  }
  return best
}

/** The cheapest units of the covered lines are the free ones. The offer holds when they beat what the lines had before. */
function giveFreeUnits(offer: Offer, lines: readonly OfferLine[], best: Best[]): void {
  const covered = lines.flatMap((line, index) => (line.quantity > 0 && covers(offer, line) ? [index] : []))
  const unitsOf = (index: number) => Math.floor(lines[index].quantity)
  const units = sumOf(covered, (index) => unitsOf(index))
  let free = Math.floor(units / (offer.buyQty + offer.freeQty)) * offer.freeQty
  const amounts = new Map<number, number>()
  for (const index of covered.toSorted((a, b) => lines[a].rate - lines[b].rate)) {
    const taken = Math.min(free, unitsOf(index))
    amounts.set(index, taken * lines[index].rate)
    free -= taken
  }
  const sum = (amountOf: (index: number) => number) => sumOf(covered, (index) => amountOf(index))
  if (sum((index) => amounts.get(index)!) <= sum((index) => best[index].amount)) return
  for (const [index, amount] of amounts) best[index] = { amount, offer }
}

import { roundMoney } from '../../formats/rounding.ts'
import { sumOf } from '../../formats/sumOf.ts'
import { sameName } from '../../formats/texts.ts'
import { isRunning, type Offer, type OfferRule, offerRule } from './offer.ts'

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
  /** and their rules, without what is empty */
  rules: readonly Partial<OfferRule>[]
  /** the goods that were sold at a rate of their own, to which no offer is added */
  without?: readonly string[]
  /** the categories of all others */
  foundIn?: Readonly<Record<string, string>>
}

interface Best<O> {
  amount: number
  /** also of a unit that had to be paid so that another one is free */
  offer?: O
}

export const noOffer: OfferResult = { discount: 0, titles: [], rules: [] }

/** The best discount that the running offers give on the lines. */
export function computeOfferDiscount(offers: readonly Offer[], lines: readonly OfferLine[], now: number): OfferResult {
  const running = offers.filter((offer) => isRunning(offer, now))
  if (running.length === 0 || lines.length === 0) return noOffer
  const best = bestOffers(running, lines)
  const given = [...new Set(best.flatMap(({ amount, offer }) => (amount > 0 && offer) || []))]
  return {
    discount: discountOf(best),
    titles: [...new Set(given.map(({ title }) => title))],
    rules: given.map(ruleOf),
  }
}

/** What these rules give on the lines, whether their offers still run or not. */
export const discountByRules = (rules: readonly OfferRule[], lines: readonly OfferLine[]): number =>
  discountOf(bestOffers(rules, lines))

const discountOf = (best: readonly Best<unknown>[]): number => roundMoney(sumOf(best, ({ amount }) => amount))

const ruleOf = (offer: Offer): Partial<OfferRule> =>
  Object.fromEntries(
    Object.keys(offerRule)
      .map((key) => [key, offer[key as keyof OfferRule]] as const)
      .filter(([, value]) => (Array.isArray(value) ? value.length > 0 : value)),
  )

/** For each line the best offer, and what it takes off. */
export function bestOffers<O extends OfferRule>(offers: readonly O[], lines: readonly OfferLine[]): Best<O>[] {
  const best = lines.map((line) => bestSingleOffer(offers, line))
  for (const offer of offers) if (offer.kind === 'bxgy') giveFreeUnits(offer, lines, best)
  return best
}

export function covers(offer: OfferRule, line: OfferLine): boolean {
  if (offer.articles.length > 0) return offer.articles.some((article) => sameName(article, line.article))
  return offer.category === '' || sameName(offer.category, line.category)
}

function bestSingleOffer<O extends OfferRule>(offers: readonly O[], line: OfferLine): Best<O> {
  let best: Best<O> = { amount: 0 }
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
function giveFreeUnits<O extends OfferRule>(offer: O, lines: readonly OfferLine[], best: Best<O>[]): void {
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

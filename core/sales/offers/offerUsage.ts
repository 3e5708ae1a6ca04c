import type { SaleExtras } from '../saleExtras.ts'

export interface OfferUse {
  bills: number
  discount: number
}

/**
 * How often each offer was used, by title. Bills keep the titles joined by commas, and a title may have one itself, so
 * the known titles are looked for first, the longest of them before those it contains.
 */
export function offerUsage(
  bills: readonly Pick<SaleExtras, 'offer' | 'offerAmt'>[],
  knownTitles: readonly string[],
): ReadonlyMap<string, OfferUse> {
  const known = [...new Set(knownTitles)].sort((a, b) => b.length - a.length)
  const usage = new Map<string, OfferUse>()
  for (const { offer, offerAmt } of bills) {
    for (const title of titlesIn(offer, known)) {
      const { bills, discount } = usage.get(title) ?? { bills: 0, discount: 0 }
      usage.set(title, { bills: bills + 1, discount: discount + offerAmt })
    }
  }
  return usage
}

function titlesIn(joined: string, known: readonly string[]): string[] {
  const titles: string[] = []
  let rest = joined
  while (rest) {
    const title = known.find((name) => rest === name || rest.startsWith(`${name}, `)) ?? rest.split(', ', 1)[0]
    titles.push(title)
    rest = rest.slice(title.length + 2)
  }
  return titles
}

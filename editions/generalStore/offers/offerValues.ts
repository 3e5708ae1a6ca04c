import { quantityOrNothing } from '#core/formats/numberText.ts'
import { isValidOffer, type Offer, type OfferTerms } from '#core/sales/offers/offer.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'

/** An offer as its form holds it. */
export interface OfferValues
  extends Pick<Offer, 'title' | 'kind' | 'category' | 'articles' | 'startMs' | 'endMs' | 'active'> {
  percent: string
  buyQty: string
  freeQty: string
  fixedPrice: string
  scope: 'all' | 'category' | 'articles'
}

const textOf = (number = 0, otherwise = '') => quantityOrNothing(number) || otherwise

export function offerValues(offer?: Offer): OfferValues {
  const {
    title = '',
    kind = 'percent',
    category = '',
    articles = [],
    startMs = 0,
    endMs = 0,
    active = true,
  } = offer ?? {}
  return {
    ...{ title, kind, category, articles, startMs, endMs, active },
    percent: textOf(offer?.percent),
    buyQty: textOf(offer?.buyQty, '2'),
    freeQty: textOf(offer?.freeQty, '1'),
    fixedPrice: textOf(offer?.fixedPrice),
    scope: articles.length > 0 ? 'articles' : category ? 'category' : 'all',
  }
}

/** What is stored: only the numbers of the chosen kind, and only the chosen scope. */
export function offerTerms(values: OfferValues): OfferTerms {
  const { kind, scope, startMs, endMs, active } = values
  const number = (ofKind: Offer['kind'], text: string) => (kind === ofKind ? numberIn(text) : 0)
  return {
    ...{ kind, startMs, endMs, active },
    title: values.title.trim() || 'Sale',
    percent: Math.min(number('percent', values.percent), 100),
    buyQty: Math.round(number('bxgy', values.buyQty)),
    freeQty: Math.round(number('bxgy', values.freeQty)),
    fixedPrice: number('fixed', values.fixedPrice),
    category: scope === 'category' ? values.category.trim() : '',
    articles: scope === 'articles' ? values.articles.toSorted() : [],
  }
}

export function offerProblem(values: OfferValues): string | undefined {
  const terms = offerTerms(values)
  if (!isValidOffer(terms)) return 'Offer ki value likhein (%, qty ya qeemat).'
  if (values.scope === 'category' && !terms.category) return 'Category chunein.'
  if (values.scope === 'articles' && terms.articles.length === 0) return 'Kam az kam aik article chunein.'
  if (terms.endMs > 0 && terms.endMs < terms.startMs) return 'Khatam ki tareekh shuru se pehle nahi ho sakti.'
  return undefined
}

import { type DocOf, docFamily } from '../../database/documents/docFamily.ts'
import { changeDoc, createDoc } from '../../database/documents/familyDocs.ts'
import { flag, integer, list, looseDecimal, oneOf, text } from '../../database/field.ts'
import { refuse } from '../../database/refusal.ts'
import type { Tx } from '../../database/Tx.ts'

/**
 * A discount that the counter works out by itself while it runs. Its key is the only kind in its collection without an
 * underscore.
 */
export const offers = docFamily(
  'offers',
  '',
  {
    title: text('Sale'),
    /** percent off, a fixed price per piece, or buy some and get some free */
    kind: oneOf('percent', 'fixed', 'bxgy'),
    percent: looseDecimal(),
    fixedPrice: looseDecimal(),
    buyQty: integer(),
    freeQty: integer(),
    /** the category or the garment articles covered; neither: every item */
    category: text(),
    articles: list(text()),
    /** first and last moment; 0: no limit */
    startMs: integer(),
    endMs: integer(),
    active: flag(true),
  },
  { onRestore: 'overwrite', randomKeys: true },
)

export type Offer = DocOf<typeof offers>
export type OfferTerms = Omit<Offer, 'uid' | 'updatedAt'>
type OfferValue = Pick<Offer, 'kind' | 'percent' | 'fixedPrice' | 'buyQty' | 'freeQty'>

/** Whether the value of the offer's kind is given. */
export function isValidOffer(offer: OfferValue): boolean {
  if (offer.kind === 'percent') return offer.percent > 0
  if (offer.kind === 'fixed') return offer.fixedPrice > 0
  return offer.buyQty >= 1 && offer.freeQty >= 1
}

export const isRunning = (offer: OfferTerms, at: number): boolean =>
  offer.active &&
  isValidOffer(offer) &&
  (offer.startMs === 0 || at >= offer.startMs) &&
  (offer.endMs === 0 || at <= offer.endMs)

/** Stores a new offer under the uid that its form made, or changes a stored one. */
export function saveOffer(tx: Tx, uid: string, terms: OfferTerms, isNew: boolean): Offer {
  if (isNew) return createDoc(tx, offers, terms, uid)
  return changeDoc(tx, offers, uid, terms) ?? refuse('Ye offer ab list mein nahi.')
}

import { type DocOf, newestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText } from '#core/database/field.ts'
import { booksFamily } from '#editions/shopTemplate/records.ts'
import { postArrival, postPieces, sources } from './batches.ts'

const moveFields = {
  date: looseInteger(),
  med: looseText(),
  batch: looseText(),
  exp: looseInteger(),
  /** pieces; below 0 they leave the stock */
  qty: looseInteger(),
  /** the cost of a piece, for a batch that has none yet */
  tp: looseDecimal(),
  /** `opening` for the first stock, `expired` for what was thrown away, or one of `correctionReasons` */
  reason: looseText('theek'),
  note: looseText(),
}

/** Corrections of one batch. */
export const stockMoves = booksFamily('md_log', 'adj_', [moveFields, {}], {
  tag: 'adj',
  order: newestFirst('date'),
  postVersion: 3,
  post: ({ date, med, batch, exp, qty, tp }, post) => {
    postPieces(post, med, batch, exp, qty)
    postArrival(post, med, [sources.correction, date, batch, exp, tp, ''])
  },
})

export type StockMove = DocOf<typeof stockMoves>

export const correctionReasons = [
  { value: 'theek', label: 'Ginti theek ki' },
  { value: 'damage', label: 'Toot gayi / kharab' },
  { value: 'expired', label: 'Expire ho gayi' },
  { value: 'lost', label: 'Gum ho gayi' },
  { value: 'sample', label: 'Sample / muft' },
]

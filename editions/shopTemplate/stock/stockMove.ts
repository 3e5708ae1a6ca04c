import { type Doc, newestFirst } from '#core/database/documents/docFamily.ts'
import { looseDecimal, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import { accountsOf, booksFamily, type Prefix } from '../records.ts'

/** The store room and the shop floor. */
export type Place = 'godam' | 'vodevu'

/** Every stored text but `godam` means the shop floor. */
export const placeOf = (loc: string): Place => (loc === 'godam' ? 'godam' : 'vodevu')

export const otherPlace = (loc: string): Place => (loc === 'godam' ? 'vodevu' : 'godam')

export const placeLabel = (loc: string): string => (loc === 'godam' ? 'Godam' : 'Dukaan')

/** The way of goods that leave a place: "Godam → Dukaan". */
export const shiftText = (loc: string): string => `${placeLabel(loc)} → ${placeLabel(otherPlace(loc))}`

export const placeChoices = (['vodevu', 'godam'] as Place[]).map((value) => ({ value, label: placeLabel(value) }))

/** The tally of the stock in a place. */
export const stockAt = (prefix: Prefix, loc: string): string => accountsOf(prefix)[placeOf(loc)]

const stockMoveFields = {
  date: looseInteger(),
  item: looseText(),
  /** in base units */
  qty: looseDecimal(),
  loc: looseText('vodevu'),
  /** `shift` moves the quantity from `loc` to the other place; anything else adds it to `loc` */
  kind: looseText('adj'),
  note: looseText(),
}

export type BooksStockMove = Doc<ValuesOf<typeof stockMoveFields>>

export const stockMoveFamily = (prefix: Prefix) =>
  booksFamily(`${prefix}_log`, 'adj_', [stockMoveFields, {}], {
    tag: 'adj',
    order: newestFirst('date'),
    post: ({ kind, item, qty, loc }, post) => {
      if (kind === 'shift') post(stockAt(prefix, loc), item, -qty)
      post(stockAt(prefix, kind === 'shift' ? otherPlace(loc) : loc), item, qty)
    },
  })

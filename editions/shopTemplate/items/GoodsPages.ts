import type { ComponentType, ReactNode } from 'react'
import type { PageAction } from '#kit/frame/Page.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import type { TradeStore } from '../BooksStore.ts'
import type { BooksBill } from '../bills/bill.ts'
import type { PurchaseLine } from '../purchases/purchase.ts'
import type { TradeReturn } from '../returns/return.ts'
import type { StockItem } from './item.ts'
import type { ItemDraft } from './itemDraft.ts'

/** The words of the pages for items, purchases and returns. */
export interface GoodsWords {
  list: Record<'title' | 'phoneTitle' | 'exportTitle' | 'search', string>
  pickerSearch: string
  godamSearch: string
  form: Record<'subtitle' | 'name' | 'group' | 'sampleGroup' | 'size' | 'help' | 'base' | 'unit', string>
  purchase: Record<'title' | 'formSubtitle' | 'truck' | 'truckColumn' | 'kiraya' | 'mazdoori' | 'spread', string> & {
    /** `spread` once it is known what the charges add to one unit */
    spreadOver(unit: string, amount: string): string
  }
  returns: Record<'title' | 'toSupplier' | 'toSupplierTitle' | 'toSupplierSum', string>
}

/** What a kind's pages for items, purchases and returns have of their own. */
export interface GoodsPages {
  list: ItemListParts
  detail: ItemDetailParts
  form: ItemFormParts
  purchase: PurchaseParts
  claims?: Claims
}

interface ItemListParts {
  /** the second line under an item's name in the table, without the rack */
  about(item: StockItem): string
  /** the column after the name */
  column: { label: string; cell(item: StockItem): ReactNode }
  /** the party kinds whose rates follow the retail rate in the table */
  rates(books: TradeStore): readonly string[]
  /** the second line of a phone's row, without the stock per place */
  tile(item: StockItem): string
  /** the columns of the export before the stock, and those after the retail rate */
  exported: { texts: Record<string, (item: never) => string>; rates: Record<string, (item: never) => number> }
  /** in a kind that watches dead stock: after how many days without a sale it is dead */
  deadDays?(books: TradeStore): number
  actions(books: TradeStore, listed: readonly StockItem[]): PageAction[]
}

export interface ShownItem {
  books: TradeStore
  item: StockItem
  /** shows a related item on the same page */
  show: (id: string) => void
}

interface ItemDetailParts {
  title(item: StockItem): string
  /** stands after "KUL STOCK" */
  mark(item: StockItem): string
  /** over the cards */
  head?(shown: ShownItem): ReactNode
  /** the cards over the movements */
  cards?(shown: ShownItem): ReactNode
  actions(books: TradeStore, item: StockItem): PageAction[]
  /** opens all movements, where the shop has that page */
  history?(books: TradeStore, item: StockItem): (() => unknown) | undefined
}

interface ItemFormParts {
  /** of a new item */
  category: string
  /** the fields that are rounded when they are saved */
  wholeNumbers?: readonly string[]
  /** fields under the name, fields under category and brand, and a card under the first */
  numbers?(form: FormState<ItemDraft>): ReactNode
  details?(form: FormState<ItemDraft>): ReactNode
  card?(form: FormState<ItemDraft>, books: TradeStore): ReactNode
}

export interface RateHintProps {
  books: TradeStore
  item: StockItem
  line: Pick<PurchaseLine, 'unit' | 'f' | 'rate'>
  /** the purchase that the line belongs to */
  purchase: { uid: string; sup: string }
  /** in the line's dialog, where there is space */
  isFull?: boolean
}

interface PurchaseParts {
  /** compares the rate of a line with what the item cost before */
  RateHint: ComponentType<RateHintProps>
  /** the place of the line by which the form explains the charges; -1 for the last */
  explainedLine: number
  actions?(books: TradeStore): PageAction[]
}

/** In a kind that notes why goods came back, and waits for the supplier's answer. */
interface Claims {
  /** by their stored keys; the first is a customer's usual one, the last is for suppliers only */
  reasons: ReadonlyMap<string, string>
  isPending(goods: TradeReturn): boolean
  /** shows how a claim stands, and changes it */
  Status: ComponentType<{ claim: TradeReturn }>
  /** ends the second line of a bill's line in the form */
  lineNote(item: StockItem, bill: BooksBill): string
}

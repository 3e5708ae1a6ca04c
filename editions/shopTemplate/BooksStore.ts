import type { DocFamily, DocOf } from '#core/database/documents/docFamily.ts'
import type { CallsOf, Data } from '#core/database/operations.ts'
import { joinInOrder } from '#core/formats/texts.ts'
import type { FamilyView } from '#core/shop/lists/FamilyList.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type Letterhead, letterheadOf, settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import type { BooksKind, TradeKind } from './BooksKind.ts'
import type { booksOperations, tradeOperations } from './operations.ts'
import { accountsOf } from './records.ts'

type ListOf<F> = F extends DocFamily<unknown, infer Index> ? FamilyView<DocOf<F>, Index> : never
type Lists<K extends BooksKind> = { readonly [Name in keyof K['families']]: ListOf<K['families'][Name]> }

type Calls<List extends (kind: never) => Data['operations'][number]> = CallsOf<{
  name: string
  operations: [ReturnType<List>]
}>

/**
 * A shop as the template's screens and functions read it. Everything is read from the shop at the moment it is asked
 * for, so a function may keep using it after a dialog or a write.
 */
export type BooksStore<K extends BooksKind = BooksKind> = Omit<Lists<K>, 'settings'> & {
  readonly shop: ShopController
  readonly kind: K
  readonly settings: DocOf<K['families']['settings']>
  readonly accounts: ReturnType<typeof accountsOf>
  /** the template's operations; a kind calls its own through `shop.calls` */
  readonly db: Calls<typeof booksOperations> & (K extends TradeKind ? Calls<typeof tradeOperations> : unknown)
  /** Staff are at work: no screen and no export may show cost or profit. */
  readonly hidesCost: boolean
  /** false while older documents are still coming. Stock and balances are right from the first moment. */
  readonly loaded: boolean
}

export type TradeStore = BooksStore<TradeKind>

/** Whether a shop has rates by party kind, two places and deliveries. */
export const isTrade = (books: BooksStore): books is TradeStore => 'partyKinds' in books.kind

export function booksStore<K extends BooksKind>(shop: ShopController, kind: K, hidesCost = false): BooksStore<K> {
  const { settings, ...families } = kind.families
  const store = {
    shop,
    kind,
    hidesCost,
    accounts: accountsOf(kind.prefix),
    db: shop.calls(kind.id),
    get settings() {
      return settingsOf(shop, settings)
    },
    get loaded() {
      return shop.docs.loaded(...Object.values(families))
    },
  }
  for (const [name, family] of Object.entries<DocFamily>(families))
    Object.defineProperty(store, name, { get: () => shop.docs.of(family) })
  return store as BooksStore<K>
}

/** An export or a paper waits for this, so that it never shows a figure that is too small. */
export const untilLoaded = (books: BooksStore): Promise<void> => books.shop.until(() => books.loaded)

/** The head of every paper: the shop's name, address and phone. */
export const letterhead = ({ shop, settings }: BooksStore): Letterhead => letterheadOf(shop, settings)

/** Puts the shop's licence, where it has one, into the head of an exported report. */
export function reportHead(books: BooksStore): { letterhead?: { contact: string } } {
  const { address, phone } = letterhead(books)
  const licence = books.kind.licence?.(books.settings)
  return licence ? { letterhead: { contact: joinInOrder([address, phone, licence], '  ') } } : {}
}

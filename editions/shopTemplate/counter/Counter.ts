import { changeShared, type SharedValue } from '#kit/sharedValue.ts'
import type { TradeStore } from '../BooksStore.ts'
import type { BooksScreens } from '../shell/BooksScreens.ts'
import { type Cart, type CounterLine, type CounterOpening, nextCart, withLine, withParty } from './cart.ts'

/** An open counter, as its dialogs and buttons work on it. They read the cart anew after every wait. */
export interface Counter {
  books: TradeStore
  screens: BooksScreens
  opening: CounterOpening
  cart: SharedValue<Cart>
}

export const changeCart = ({ cart }: Counter, change: Partial<Cart>): void => changeShared(cart, change)

/** Only whom the counter was opened for stays. A quotation that is being changed stays that quotation. */
export function emptyCart({ books, cart, opening }: Counter): void {
  const now = cart.get()
  if (now.makes === 'edit') changeShared(cart, { lines: [] })
  else cart.set(withParty(books, nextCart(books, now), opening.cust ?? '', opening.site))
}

export const changeLine = ({ cart }: Counter, key: number, change: Partial<CounterLine>): void =>
  cart.set(withLine(cart.get(), key, change))

export const optionsOf = ({ books }: Counter) => books.kind.counterOptions(books.settings)

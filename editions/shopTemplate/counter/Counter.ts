import { changeShared, type SharedValue } from '#kit/sharedValue.ts'
import type { TradeStore } from '../BooksStore.ts'
import type { BooksScreens } from '../shell/BooksScreens.ts'
import { type Cart, type CounterLine, type CounterOpening, nextCart, withLine, withParty } from './cart.ts'
import { partyOfEmptied } from './partyOfEmptied.ts'

/** An open counter, as its dialogs and buttons work on it. They read the cart anew after every wait. */
export interface Counter {
  books: TradeStore
  screens: BooksScreens
  opening: CounterOpening
  cart: SharedValue<Cart>
}

export const changeCart = ({ cart }: Counter, change: Partial<Cart>): void => changeShared(cart, change)

/** A quotation that is being changed stays that quotation. */
export function emptyCart({ books, cart, opening }: Counter): void {
  const now = cart.get()
  if (now.makes === 'edit') changeShared(cart, { lines: [] })
  else {
    const cust = partyOfEmptied(books, now.cust, opening.cust)
    cart.set(withParty(books, nextCart(books, now), cust, cust && now.site))
  }
}

export function changeLine(counter: Counter, key: number, change: Partial<CounterLine>): void {
  const next = withLine(counter.cart.get(), key, change)
  if (next.lines.length > 0) counter.cart.set(next)
  else emptyCart(counter)
}

export const optionsOf = ({ books }: Counter) => books.kind.counterOptions(books.settings)

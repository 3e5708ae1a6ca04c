import { changeShared, type SharedValue } from '#kit/sharedValue.ts'
import type { TradeStore } from '../BooksStore.ts'
import type { BooksScreens } from '../shell/BooksScreens.ts'
import type { Cart, CounterOpening } from './cart.ts'

/** An open counter, as its dialogs and buttons work on it. They read the cart anew after every wait. */
export interface Counter {
  books: TradeStore
  screens: BooksScreens
  opening: CounterOpening
  cart: SharedValue<Cart>
}

export const changeCart = ({ cart }: Counter, change: Partial<Cart>): void => changeShared(cart, change)

export const optionsOf = ({ books }: Counter) => books.kind.counterOptions(books.settings)

/*
 * Opens the counter in its two settings, as the menu's own tab and as a page over another one, and
 * differs between them in how long the cart lives. Both hand a shared cart to the same screen,
 * which builds one view and gives it to the phone or the wide layout.
 */
import { useState } from 'react'
import type { ShopController } from '../../../core/shop/ShopController.ts'
import { useLeaveQuestion } from '../../../kit/frame/PageStack.tsx'
import { useNarrowerThan } from '../../../kit/frame/widths.ts'
import { confirmDiscard } from '../../../kit/overlays/confirm.tsx'
import { type SharedValue, sharedValue } from '../../../kit/sharedValue.ts'
import { useScreens, useTrade } from '../useBooks.ts'
import type { Counter } from './Counter.ts'
import { type Cart, type CounterOpening, openCart } from './cart.ts'
import { PhoneCounter } from './PhoneCounter.tsx'
import { useCounter } from './useCounter.tsx'
import { WideCounter } from './WideCounter.tsx'

/** The cart of the menu's counter outlives its page, so that a look at a khata in between loses nothing. */
const keptCarts = new WeakMap<ShopController, SharedValue<Cart>>()

export function CounterTab() {
  const books = useTrade()
  // Runs once per mount. A kept cart is taken up again only if it has lines; an empty one is
  // replaced by a newly opened cart, which is then the one kept for this shop.
  const [cart] = useState(() => {
    const kept = keptCarts.get(books.shop)
    const cart = kept?.get().lines.length ? kept : sharedValue(openCart(books))
    keptCarts.set(books.shop, cart)
    return cart
  })
  return <CounterScreen cart={cart} opening={{}} />
}

/** A counter over another page. */
export function CounterPage({ opening }: { opening: CounterOpening }) {
  const books = useTrade()
  // The untouched cart is remembered so that leaving can compare by identity. Lines that came with
  // the opening therefore raise no question until something changes, which relies on each change
  // setting a new cart object instead of altering this one.
  const [first] = useState(() => openCart(books, opening))
  const [cart] = useState(() => sharedValue(first))
  useLeaveQuestion(() => cart.get() === first || cart.get().lines.length === 0 || confirmDiscard())
  return <CounterScreen cart={cart} opening={opening} />
}

function CounterScreen({ cart, opening }: Pick<Counter, 'cart' | 'opening'>) {
  const screens = useScreens()
  if (!screens.counter) throw new Error('This kind has a counter of its own.')
  const { keys } = screens.counter
  // The view is made above the choice of layout, so crossing the width of 900 swaps the layout but
  // keeps the search text and a running save.
  const view = useCounter({ books: useTrade(), screens, cart, opening }, keys)
  return useNarrowerThan(900) ? <PhoneCounter view={view} /> : <WideCounter view={view} keys={keys} />
}

import { useIsPhone } from '#kit/frame/widths.ts'
import { useScreens, useTrade } from '../useBooks.ts'
import type { Counter } from './Counter.ts'
import { type Cart, type CounterOpening, openCart } from './cart.ts'
import { PhoneCounter } from './PhoneCounter.tsx'
import { useCounter } from './useCounter.tsx'
import { type KeptDrafts, useKeptDraft, usePageDraft } from './useDraft.ts'
import { WideCounter } from './WideCounter.tsx'

const keptCarts: KeptDrafts<Cart> = new WeakMap()

export function CounterTab() {
  const books = useTrade()
  const cart = useKeptDraft(keptCarts, books.shop, () => openCart(books))
  return <CounterScreen cart={cart} opening={{}} />
}

/** A counter over another page. */
export function CounterPage({ opening }: { opening: CounterOpening }) {
  const books = useTrade()
  const cart = usePageDraft(() => openCart(books, opening))
  return <CounterScreen cart={cart} opening={opening} />
}

function CounterScreen({ cart, opening }: Pick<Counter, 'cart' | 'opening'>) {
  const screens = useScreens()
  if (!screens.counter) throw new Error('This kind has a counter of its own.')
  const { keys } = screens.counter
  const view = useCounter({ books: useTrade(), screens, cart, opening }, keys)
  return useIsPhone() ? <PhoneCounter view={view} /> : <WideCounter view={view} keys={keys} />
}

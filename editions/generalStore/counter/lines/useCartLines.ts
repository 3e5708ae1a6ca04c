import { useEffect, useMemo, useState } from 'react'
import { cartLineOf, refreshCartLines, removeCartLine } from '#core/sales/cart/cart.ts'
import type { CartLine } from '#core/sales/cart/cartLine.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import type { BillLineView } from '#kit/counter/BillLines.tsx'
import { askQuantity } from './askQuantity.tsx'
import { latestChange, setShownQuantity } from './cartLines.ts'
import { editLine } from './editLine.tsx'
import { lineView } from './lineView.ts'

export interface CartLines {
  views: readonly BillLineView[]
  /** the line that was changed last, while it is in the cart */
  latest: CartLine | undefined
  /** false when the stock does not cover it */
  change: (key: number, quantity: number) => boolean
  step: (place: number, by: 1 | -1) => void
  askQuantity: (key: number) => void
  /** absent in shops whose lines cannot be edited */
  open: ((key: number) => void) | undefined
  remove: (key: number) => void
}

/** The cart's lines as the counter shows them, and what can be done with each. */
export function useCartLines(): CartLines {
  const shop = useShopController()
  const { lines } = useShop((shop) => shop.cart)
  const products = useShop((shop) => shop.products)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the goods come from this list
  useEffect(() => refreshCartLines(shop), [shop, products])
  const sellsByNumber = useShop(traitsOf).unitNumber !== undefined
  const [seen, setSeen] = useState({ lines, latest: lines.at(-1)?.product.id })
  if (seen.lines !== lines) setSeen({ lines, latest: latestChange(seen.lines, lines) ?? seen.latest })
  const views = useMemo(() => lines.map(lineView), [lines])
  const acts = useMemo(() => {
    const withLine = (act: (line: CartLine) => unknown) => (key: number) => {
      const line = cartLineOf(shop, key)
      if (line) void act(line)
    }
    return {
      change: (key: number, quantity: number) => setShownQuantity(shop, key, quantity),
      askQuantity: withLine(({ product }) => askQuantity(shop, product)),
      open: sellsByNumber ? undefined : withLine((line) => editLine(shop, line)),
      remove: (key: number) => removeCartLine(shop, key),
    }
  }, [shop, sellsByNumber])
  return {
    views,
    latest: lines.find(({ product }) => product.id === seen.latest) ?? lines.at(-1),
    step: (place, by) => acts.change(views[place].key, views[place].quantity + by * views[place].step),
    ...acts,
  }
}

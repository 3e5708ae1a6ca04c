import { useEffect } from 'react'
import type { Cart } from '#core/sales/cart/cart.ts'
import { keepOpenCart, putOpenCartAside } from '#core/sales/held/openCart.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { inform } from '#kit/overlays/notice.ts'

/** Who scans on writes no more often than this, in milliseconds. */
const pause = 300

const followed = new WeakSet<ShopController>()

/** The open bill outlives a closed window and a power cut: it waits among the held bills. */
export function useKeptCart(): void {
  const shop = useShopController()
  useEffect(() => followCart(shop), [shop])
}

/** Begins once and never ends: a bill is sold on the checkout, while the counter is hidden. */
export function followCart(shop: ShopController): void {
  if (followed.has(shop)) return
  followed.add(shop)
  void putOpenCartAside(shop).then((isThere) => isThere && inform('Pichla adhoora bill "Ruke hue bills" mein hai.'))
  let last: Cart | undefined
  let timer: ReturnType<typeof setTimeout>
  const keep = () => {
    if (shop.cart === last) return
    last = shop.cart
    clearTimeout(timer)
    // a sold bill goes at once: its print dialog may hold up the page for minutes
    if (last.lines.length === 0) void keepOpenCart(shop)
    else timer = setTimeout(() => keepOpenCart(shop), pause)
  }
  keep()
  shop.changes.listen(keep)
}

import { useEffect } from 'react'
import { keepOpenCart, putOpenCartAside } from '#core/sales/held/openCart.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { inform } from '#kit/overlays/notice.ts'

/** Who scans on writes no more often than this, in milliseconds. */
const pause = 300

/** The open bill outlives a closed window and a power cut: it waits among the held bills. */
export function useKeptCart(): void {
  const shop = useShopController()
  const cart = useShop((shop) => shop.cart)
  useEffect(() => {
    void putOpenCartAside(shop).then((isThere) => isThere && inform('Pichla adhoora bill "Ruke hue bills" mein hai.'))
  }, [shop])
  // biome-ignore lint/correctness/useExhaustiveDependencies: written anew with every change of the cart
  useEffect(() => {
    const timer = setTimeout(() => keepOpenCart(shop), pause)
    return () => clearTimeout(timer)
  }, [shop, cart])
}

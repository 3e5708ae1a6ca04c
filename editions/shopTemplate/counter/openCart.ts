import { useEffect } from 'react'
import { type Fields, looseText } from '#core/database/field.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { inform } from '#kit/overlays/notice.ts'
import { exchange, type HeldCarts, heldBills } from './heldBills.tsx'

interface AnyCart {
  uid: string
  lines: readonly unknown[]
}

/** Who scans on writes no more often than this, in milliseconds. */
const pause = 300

const begun = new WeakSet<ShopController>()
const followed = new WeakSet<object>()

/** The bill on the menu's counter outlives a closed window and a power cut. */
export function useOpenCart<F extends Fields, Cart extends AnyCart>(carts: HeldCarts<F, Cart>, prefix: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: followed once, also while another page is shown
  useEffect(() => keepOpenCart(carts, prefix), [carts.cart])
}

export function keepOpenCart<F extends Fields, Cart extends AnyCart>(carts: HeldCarts<F, Cart>, prefix: string): void {
  const { shop, cart, fields } = carts
  const key = `${prefix}_open_cart_v1`
  if (followed.has(cart)) return
  followed.add(cart)
  // under its own uid, a bill that was stored in the last moment is not sold again
  const [left] = begun.has(shop) ? [] : heldBills({ shop, key, fields: { ...fields, uid: looseText() } })
  begun.add(shop)
  const keep = () => {
    const { uid, lines } = cart.get()
    const text = lines.length > 0 ? JSON.stringify([{ ...carts.toHeld(cart.get()), uid }]) : undefined
    if (text !== shop.prefs.get(key)) void shop.prefs.set({ [key]: text })
  }
  let timer: ReturnType<typeof setTimeout>
  cart.subscribe(() => {
    clearTimeout(timer)
    // a bill that was sold is gone at once
    if (cart.get().lines.length > 0) timer = setTimeout(keep, pause)
    else keep()
  })
  if (left) void putAside(carts, key, { ...carts.toCart(left), uid: left.uid })
}

/** It waits among the held bills, for the next customer may be another one; in a shop without them it is open again. */
async function putAside<F extends Fields, Cart>(carts: HeldCarts<F, Cart>, key: string, left: Cart): Promise<void> {
  void carts.shop.prefs.set({ [key]: undefined })
  const isHeld = carts.key !== '' && (await exchange(carts, undefined, carts.toHeld(left)))
  if (!isHeld) carts.cart.set(left)
  inform(isHeld ? 'Pichla adhoora bill "Ruke hue bills" mein hai.' : 'Pichla adhoora bill wapas khul gaya.')
}

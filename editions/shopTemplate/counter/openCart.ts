import { useEffect } from 'react'
import { type Fields, looseText, type ValuesOf } from '#core/database/field.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { inform } from '#kit/overlays/notice.ts'
import { exchange, type HeldCarts, heldBills, tellOfQuotation } from './heldBills.tsx'

interface AnyCart {
  uid: string
  /** a bill or quotation, unless it says otherwise */
  makes?: string
  lines: readonly unknown[]
}

/** Who scans on writes no more often than this, in milliseconds. */
const pause = 300

/** The uids of the bills that an earlier start has left in a shop and that no counter has brought back yet. */
const leftBefore = new WeakMap<ShopController, Set<string>>()
const followed = new WeakSet<object>()

/** The bill on a counter outlives a closed window and a power cut. Who leaves a page over another one gives its bill up. */
export function useOpenCart<F extends Fields, Cart extends AnyCart>(
  carts: HeldCarts<F, Cart>,
  prefix: string,
  isPage = false,
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: followed once, also while another page is shown
  useEffect(() => {
    const leave = keepOpenCart(carts, prefix, isPage)
    return isPage ? leave : undefined
  }, [carts.cart])
}

/** All counters of a shop share one list. Answers what ends it for this one. */
export function keepOpenCart<F extends Fields, Cart extends AnyCart>(
  carts: HeldCarts<F, Cart>,
  prefix: string,
  isPage = false,
): (() => void) | undefined {
  const { shop, cart, fields } = carts
  const key = `${prefix}_open_cart_v1`
  if (followed.has(cart)) return undefined
  followed.add(cart)
  // under its own uid, a bill that was stored in the last moment is not sold again
  const stored = () =>
    heldBills({ shop, key, fields: { ...fields, uid: looseText() } }) as (ValuesOf<F> & {
      uid: string
      isQuotation: boolean
    })[]
  const replace = (uids: string[], bills: object[] = []) => {
    const now = [...stored().filter(({ uid }) => !uids.includes(uid)), ...bills]
    const text = now.length > 0 ? JSON.stringify(now) : undefined
    if (text !== shop.prefs.get(key)) void shop.prefs.set({ [key]: text })
  }
  const left = leftBefore.get(shop) ?? new Set(stored().map(({ uid }) => uid))
  leftBefore.set(shop, left)

  let kept = cart.get().uid
  const keep = () => {
    const { uid, makes, lines } = cart.get()
    // A quotation that is changed stays as it was. A new one comes back as a bill, of which one press makes a quotation.
    const isOpen = makes !== 'edit' && lines.length > 0
    replace([kept, uid], isOpen ? [{ ...carts.toHeld(cart.get()), uid, isQuotation: makes === 'quotation' }] : [])
    kept = uid
  }
  let timer: ReturnType<typeof setTimeout>
  const unfollow = cart.subscribe(() => {
    clearTimeout(timer)
    // a bill that was sold is gone at once
    if (cart.get().uid === kept) timer = setTimeout(keep, pause)
    else keep()
  })
  keep()

  /** They wait among the held bills, for the next customer may be another one; in a shop without them one is open again. */
  async function bringBack(): Promise<void> {
    for (const bill of stored()) {
      const { uid, isQuotation } = bill
      if (!left.delete(uid)) continue
      const before = { ...carts.toCart(bill), ...(!isQuotation && { uid }) }
      if (carts.key !== '' && (await exchange(carts, undefined, { ...carts.toHeld(before), isQuotation }))) {
        replace([uid])
        inform('Pichla adhoora bill "Ruke hue bills" mein hai.')
      } else if (!isPage && cart.get().lines.length === 0) {
        if (isQuotation) replace([uid])
        cart.set(before)
        if (isQuotation) tellOfQuotation()
        else inform('Pichla adhoora bill wapas khul gaya.')
      } else left.add(uid)
    }
  }
  void bringBack()

  return () => {
    unfollow()
    clearTimeout(timer)
    followed.delete(cart)
    replace([kept])
  }
}

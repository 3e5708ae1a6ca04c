import type { SharedValue } from '#kit/sharedValue.ts'

interface AnyCart {
  uid: string
  method: string
  paidNow: string
}

/**
 * Stores a counter's bill. What its customer hands over, or has in advance, may make it udhaar; when the user goes back after
 * all, it is none any more: its sum and its customer may still change.
 */
export function keepingMethod<Cart extends AnyCart, Bill>(
  cart: SharedValue<Cart>,
  store: () => Promise<Bill>,
): Promise<Bill> {
  const { uid, method, paidNow } = cart.get()
  return store().finally(() => {
    // a stored bill has left the counter
    if (cart.get().uid === uid) cart.set({ ...cart.get(), method, paidNow })
  })
}

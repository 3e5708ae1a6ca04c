/*
 * Puts the counter together from the desk and one of two places for the checkout. A single cart
 * object from useCartLines goes to the desk, and its latest line to the side panel or the foot, so
 * the parts agree on which line was changed last. All of them start the checkout through the same
 * callback.
 */
import { useCallback } from 'react'
import { useShopController } from '#core/shop/useShop.ts'
import { WorkColumns } from '#kit/counter/WorkColumns.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { openCheckout } from '../checkout/CheckoutScreen.tsx'
import { useUiText } from '../useUiText.ts'
import { CounterDesk } from './CounterDesk.tsx'
import { CounterFoot } from './CounterFoot.tsx'
import { CounterSlip, useHasSlip } from './CounterSlip.tsx'
import { useCartLines } from './lines/useCartLines.ts'

/** Where the shop sells: what is typed, scanned or pressed goes on the bill, and the bill to the checkout. */
export function CounterScreen() {
  const shop = useShopController()
  const text = useUiText()
  const hasSlip = useHasSlip()
  const cart = useCartLines()
  const checkout = useCallback(() => openCheckout(shop), [shop])
  // The side panel has its own checkout button, so the foot is left out beside it, and also while
  // the bill is empty.
  const hasFoot = !hasSlip && cart.views.length > 0
  return (
    <Page
      title={text('counter')}
      fills
      noticesAtTitle
      bottom={hasFoot && <CounterFoot latest={cart.latest} onCheckout={checkout} />}
    >
      <WorkColumns>
        <CounterDesk cart={cart} onCheckout={checkout} />
        {hasSlip && <CounterSlip latest={cart.latest} onCheckout={checkout} />}
      </WorkColumns>
    </Page>
  )
}

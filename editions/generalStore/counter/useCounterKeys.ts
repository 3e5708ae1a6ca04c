import { toggleWholesaleMode } from '#core/sales/cart/cart.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { showKeyboardHelp } from '#kit/shortcuts/showKeyboardHelp.tsx'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'
import { clearBill } from './CounterTools.tsx'
import { counterShortcuts } from './menu.ts'
import { openEstimates, saveCartAsEstimate } from './parked/estimates.tsx'
import { holdCurrentBill, openHeldBills } from './parked/heldBills.tsx'

interface Screen {
  search: () => void
  edit: (() => void) | undefined
  checkout: () => void
  /** empties the search; absent while it is empty */
  clearSearch: (() => void) | undefined
}

/** The counter's keyboard shortcuts. */
export function useCounterKeys({ search, edit, checkout, clearSearch }: Screen): void {
  const shop = useShopController()
  const isFull = useShop(traitsOf).hasFullCounter
  useShortcuts(
    counterShortcuts,
    {
      'counter.help': showKeyboardHelp,
      'counter.search': search,
      'counter.edit': edit,
      'counter.hold': () => holdCurrentBill(shop),
      'counter.held': () => openHeldBills(shop),
      'counter.est': () => saveCartAsEstimate(shop),
      'counter.ests': () => openEstimates(shop),
      'counter.whole': () => toggleWholesaleMode(shop),
      'counter.checkout': checkout,
      'counter.clear': () => clearBill(shop),
    },
    { enabled: isFull, keys: { Esc: clearSearch } },
  )
}

/*
 * Builds the counter's row of tools anew from the state of the shop on each draw. The wholesale
 * switch is always there; the others depend on lines in the cart, on held bills, on stored
 * estimates or on the kind of shop. Each condition yields either a tool or false, and the false
 * ones are dropped at the end. The order in the list is the order of the result.
 */
import { estimates } from '../../core/records/estimate.ts'
import { hasFullCounter } from '../../core/records/storeCounter.ts'
import { toggleWholesaleMode } from '../../core/shop/cart.ts'
import { kindOf } from '../../core/shop/shopOptions.ts'
import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { useNarrowerThan } from '../../kit/buttons/useNarrowerThan.ts'
import type { Tool } from '../../kit/counter/Toolbar.tsx'
import { useShortcutLabels } from '../../kit/keyboard/shortcuts.ts'
import { showKeyboardHelp } from '../../kit/keyboard/showKeyboardHelp.tsx'
import { clearBill } from './clearBill.ts'
import { holdCurrentBill } from './holdCurrentBill.ts'
import { openEstimates } from './openEstimates.tsx'
import { openHeldBills } from './openHeldBills.tsx'
import { saveCartAsEstimate } from './saveCartAsEstimate.tsx'
import { useHeldCount } from './useHeldCount.ts'
import { useUiText } from './useUiText.ts'

/** What the counter can do with the bill at hand, as far as there is one. */
export function useCounterTools(): Tool[] {
  const shop = useShopController()
  const keys = useShortcutLabels()
  const text = useUiText()
  // Only the keyboard help depends on the width; the other tools stay in a narrow window.
  const narrow = useNarrowerThan(900)
  const isFull = useShop((shop) => hasFullCounter(kindOf(shop)))
  const hasLines = useShop((shop) => shop.cart.lines.length > 0)
  const wholesale = useShop((shop) => shop.cart.wholesaleMode)
  const quotations = useShop((shop) => shop.docs.of(estimates))
  const held = useHeldCount()
  // An estimate with a `billNo` is not counted: of 5 estimates, 2 of them with one, the count is
  // 3. The button itself depends on all estimates, so it stays even when this is 0.
  const open = quotations.filter(({ billNo }) => !billNo).length

  // The conditions must be real booleans, as with `length > 0`. A bare `length` of 0 would put a 0
  // in the list, which the filter for false lets through.
  const tools: (Tool | false)[] = [
    {
      label: text('wholesale_mode'),
      shortLabel: 'Wholesale',
      icon: 'rates',
      on: wholesale,
      run: () => toggleWholesaleMode(shop),
    },
    isFull &&
      !narrow && {
        label: 'Keyboard shortcuts',
        icon: 'keyboard',
        iconOnly: true,
        keys: keys('counter.help'),
        run: showKeyboardHelp,
      },
    isFull &&
      hasLines && {
        label: 'Estimate banayein',
        shortLabel: 'Estimate',
        icon: 'quotation',
        keys: keys('counter.est'),
        run: () => saveCartAsEstimate(shop),
      },
    isFull &&
      quotations.length > 0 && {
        label: 'Estimates',
        icon: 'copy',
        keys: keys('counter.ests'),
        count: open,
        run: () => openEstimates(shop),
      },
    hasLines && {
      label: 'Hold (bill rokein)',
      shortLabel: 'Hold',
      icon: 'hold',
      keys: isFull ? keys('counter.hold') : undefined,
      // Wrapped so that the shop is passed when the tool is run, and nothing happens while the
      // list is built.
      run: () => holdCurrentBill(shop),
    },
    held > 0 && {
      label: 'Ruke hue bills',
      shortLabel: 'Ruke',
      icon: 'sheets',
      count: held,
      run: () => openHeldBills(shop),
    },
    hasLines && {
      label: 'Cart khaali karein',
      shortLabel: 'Khaali',
      icon: 'delete',
      iconOnly: true,
      danger: true,
      run: () => clearBill(shop),
    },
  ]
  return tools.filter((tool) => tool !== false)
}

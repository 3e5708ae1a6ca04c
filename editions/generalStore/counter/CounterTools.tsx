/*
 * Builds the row of tools above the bill from the state of the shop. useTools reads the cart, the
 * estimates, the held bills and the screen size, and leaves out the tools that have nothing to act
 * on. The presses go to the cart, the estimates or the held bills, which all work on the same
 * shop. Clearing has a function of its own, exported, because it has to ask first.
 */
import { memo } from 'react'
import { clearCart, toggleWholesaleMode } from '#core/sales/cart/cart.ts'
import { estimates } from '#core/sales/estimates/estimate.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { type Tool, Toolbar } from '#kit/counter/Toolbar.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { KeyHintsBar } from '#kit/shortcuts/KeyHintsBar.tsx'
import type { KeyHint } from '#kit/shortcuts/keyHints.ts'
import { useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { showKeyboardHelp } from '#kit/shortcuts/showKeyboardHelp.tsx'
import { useUiText } from '../useUiText.ts'
import { counterShortcuts } from './menu.ts'
import { openEstimates, saveCartAsEstimate } from './parked/estimates.tsx'
import { holdCurrentBill, openHeldBills, useHeldCount } from './parked/heldBills.tsx'

const typing: readonly KeyHint[] = [
  ['Enter', 'cart mein daalein'],
  ['↑ ↓', 'item chunein'],
  ['Esc', 'search saaf'],
]

/** The key hints and the toolbar for the current bill. */
export const CounterTools = memo(function CounterTools() {
  // The component is memoized and takes no props, so a render of its parent does not reach it; it
  // is drawn again when one of its hooks reports a change.
  const text = useUiText()
  const isFull = useShop(traitsOf).hasFullCounter
  const tools = useTools()
  return (
    <>
      {isFull && <KeyHintsBar hints={typing} />}
      <Toolbar label={text('counter')} tools={tools} />
    </>
  )
})

function useTools(): Tool[] {
  const shop = useShopController()
  const keys = useShortcutLabels(counterShortcuts)
  const text = useUiText()
  const isPhone = useIsPhone()
  const isFull = useShop(traitsOf).hasFullCounter
  const hasLines = useShop((shop) => shop.cart.lines.length > 0)
  const wholesale = useShop((shop) => shop.cart.wholesaleMode)
  const quotations = useDocs(estimates).rows
  const held = useHeldCount()
  // Estimates without a bill number are still open. The tool is shown as soon as there is any
  // estimate, so its count can be 0 when all of them have become bills.
  const open = quotations.filter(({ billNo }) => !billNo).length

  // A condition that fails leaves false in its place, which the filter at the end takes out. The
  // wholesale switch has no condition and is there even for an empty bill. The shortcut of the
  // hold tool is named only where the shop has the full counter.
  const tools: (Tool | false)[] = [
    {
      label: text('wholesale_mode'),
      shortLabel: 'Wholesale',
      icon: 'rates',
      on: wholesale,
      run: () => toggleWholesaleMode(shop),
    },
    isFull &&
      !isPhone && {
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

/**
 * With lines in the cart it asks first, and a "no" leaves everything as it is. An empty cart is
 * cleared without a question, as there are no items to lose.
 */
export async function clearBill(shop: ShopController): Promise<void> {
  if (shop.cart.lines.length === 0) return clearCart(shop)
  const question = { title: 'Clear cart?', text: 'Cart ki saari items hat jayengi.', yes: 'Clear', danger: true }
  // After a "yes" the salesman is emptied too, so the name does not carry over to the next bill.
  if (await confirm(question)) clearCart(shop, { salesman: '' })
}

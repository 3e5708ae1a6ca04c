import { type RefObject, useEffect } from 'react'
import { useShopController } from '../../core/shop/useShop.ts'
import { useIsActive } from '../../kit/frame/Stage.tsx'
import { hasKeyboard } from '../../kit/keyboard/focus.ts'

/** Focuses the search of an empty counter. Not on phones, where the keyboard would cover the screen. */
export function useReadyForNext(search: RefObject<HTMLInputElement | null>): void {
  const shop = useShopController()
  const active = useIsActive()
  useEffect(() => {
    if (active && hasKeyboard() && shop.cart.lines.length === 0) search.current?.focus()
  }, [active, shop, search])
}

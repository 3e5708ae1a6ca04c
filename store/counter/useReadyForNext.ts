import { type RefObject, useEffect } from 'react'
import { useShopController } from '../../core/shop/useShop.ts'
import { useIsActive } from '../../kit/frame/Stage.tsx'
import { hasKeyboard } from '../../kit/keyboard/focus.ts'

/** Whoever comes to an empty counter can scan or type at once. A phone would open its keyboard over the screen. */
export function useReadyForNext(search: RefObject<HTMLInputElement | null>): void {
  const shop = useShopController()
  const active = useIsActive()
  useEffect(() => {
    if (active && hasKeyboard() && shop.cart.lines.length === 0) search.current?.focus()
  }, [active, shop, search])
}

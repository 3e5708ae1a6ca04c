import { useEffect } from 'react'
import { parseMap } from '#core/database/field.ts'
import { accountOf } from '#core/sales/held/holdAndResume.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { inform } from '#kit/overlays/notice.ts'

interface Draft {
  lines: readonly unknown[]
}

/** Who types on writes no more often than this, in milliseconds. */
const pause = 300

/** Keeps a draft on this device in case the window or the power goes; without one what was kept is forgotten. */
export function keepDraft(shop: ShopController, key: string, draft?: Draft): void {
  const text = draft && JSON.stringify({ account: accountOf(shop), draft })
  if (text !== shop.prefs.get(key)) void shop.prefs.set({ [key]: text })
}

/**
 * What is being typed outlives a window that the phone has closed behind its lock screen, and a power cut, until it is saved or
 * given up: the next blank page goes on with it. Without a `key` nothing is kept.
 */
export function useLeftDraft<D extends Draft>(key: string, draft: D, bringBack: (left: Partial<D>) => void): void {
  const shop = useShopController()
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each page
  useEffect(() => {
    if (!key || draft.lines.length > 0) return
    const { account, draft: left } = parseMap(shop.prefs.text(key))
    if (!left || account !== accountOf(shop)) return
    bringBack(left as Partial<D>)
    inform('Pichla adhoora bill wapas khul gaya.')
  }, [])
  useEffect(() => {
    if (!key) return undefined
    // what was saved is gone at once, so that it is not saved again
    if (draft.lines.length === 0) return keepDraft(shop, key)
    const timer = setTimeout(() => keepDraft(shop, key, draft), pause)
    return () => clearTimeout(timer)
  }, [shop, key, draft])
}

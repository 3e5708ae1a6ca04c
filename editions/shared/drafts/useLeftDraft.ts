import { useEffect, useRef } from 'react'
import { parseMap } from '#core/database/field.ts'
import { accountOf } from '#core/sales/held/holdAndResume.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { showFeedbackAnimation } from '#kit/feedback/showFeedbackAnimation.ts'
import type { PageAction } from '#kit/frame/Page.tsx'

interface Draft {
  lines: readonly unknown[]
}

/** Who types on writes no more often than this, in milliseconds. */
const pause = 300

/** Keeps a draft on this device; without one what was kept is forgotten. */
function keepDraft(shop: ShopController, key: string, draft?: Draft): void {
  const text = draft && JSON.stringify({ account: accountOf(shop), draft })
  if (text !== shop.prefs.get(key)) void shop.prefs.set({ [key]: text })
}

/**
 * What is being typed outlives its page, a window that the phone has closed behind its lock screen, and a power cut: the next
 * blank page goes on with it, and offers to begin anew. So nobody is asked before he leaves. Without a `key` nothing is kept.
 */
export function useLeftDraft<D extends Draft>(key: string, draft: D, bringBack: (left: Partial<D>) => void) {
  const shop = useShopController()
  const blank = useRef(draft)
  const unwritten = useRef<D>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each page
  useEffect(() => {
    if (!key || draft.lines.length > 0) return
    const { account, draft: left } = parseMap(shop.prefs.text(key))
    if (!left || account !== accountOf(shop)) return
    bringBack(left as Partial<D>)
    showFeedbackAnimation({
      kind: 'saved',
      title: 'Pichla adhoora bill wapas khul gaya.',
      next: [{ label: 'Naya shuru karein', icon: 'add', run: () => bringBack(blank.current) }],
    })
  }, [])
  useEffect(() => {
    if (!key) return undefined
    const write = (written?: D) => {
      unwritten.current = undefined
      keepDraft(shop, key, written)
    }
    // what was saved is gone at once, so that it is not saved again
    if (draft.lines.length === 0) return write()
    unwritten.current = draft
    const timer = setTimeout(() => write(draft), pause)
    return () => clearTimeout(timer)
  }, [shop, key, draft])
  // who types a last letter and leaves has it, too
  useEffect(() => () => unwritten.current && keepDraft(shop, key, unwritten.current), [shop, key])
  const clear: PageAction = {
    label: 'Khali karein',
    icon: 'delete',
    run() {
      bringBack(blank.current)
      showFeedbackAnimation({
        kind: 'deleted',
        title: 'Bill khali ho gaya',
        next: [{ label: 'Wapas lein', icon: 'undo', run: () => bringBack(draft) }],
      })
    },
  }
  return {
    /** to be called by a page that closes with its save */
    forget() {
      unwritten.current = undefined
      if (key) keepDraft(shop, key)
    },
    /** for the title of a page that only closes: what was given up would come back */
    actions: key && draft.lines.length > 0 ? [clear] : [],
  }
}

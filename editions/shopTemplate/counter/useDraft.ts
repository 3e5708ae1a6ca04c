import { useState } from 'react'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useLeaveQuestion } from '#kit/frame/PageStack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { type SharedValue, sharedValue } from '#kit/sharedValue.ts'

/** A bill that is being written. */
interface Draft {
  lines: readonly unknown[]
}

export type KeptDrafts<D> = WeakMap<ShopController, SharedValue<D>>

/** The draft of a menu's page outlives the page, so that a look at a khata in between loses nothing. */
export function useKeptDraft<D extends Draft>(kept: KeptDrafts<D>, shop: ShopController, start: () => D) {
  const [draft] = useState(() => {
    const before = kept.get(shop)
    const draft = before?.get().lines.length ? before : sharedValue(start())
    kept.set(shop, draft)
    return draft
  })
  return draft
}

/** The draft of a page that lies over another one. Going back asks before changed lines are dropped. */
export function usePageDraft<D extends Draft>(start: () => D): SharedValue<D> {
  const [first] = useState(start)
  const [draft] = useState(() => sharedValue(first))
  useLeaveQuestion(() => draft.get() === first || draft.get().lines.length === 0 || confirmDiscard())
  return draft
}

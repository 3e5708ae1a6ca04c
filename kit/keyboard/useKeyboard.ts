import { useLayoutEffect } from 'react'
import { shownCard } from '../feedback/showFeedbackAnimation.ts'
import { goOn } from '../overlays/wentBack.ts'
import { captured } from '../shortcuts/captureKeys.ts'
import { dispatchShortcut } from '../shortcuts/useShortcuts.ts'
import { suggestByKey } from '../suggestions/attachedField.ts'
import { handleNavigationKey, noteBlur } from './enterNavigation.ts'
import { isHeldEnter } from './heldEnter.ts'
import { noteFocus, takeScan } from './useScans.ts'

/**
 * The key handlers, in order of priority. A key that none of them handles goes to the focused field and the browser.
 */
const handlers = [isHeldEnter, captured, takeScan, suggestByKey, dispatchShortcut, handleNavigationKey]

/** The one key listener of the page. */
export function useKeyboard(): void {
  // A dialog takes the focus in a layout effect. Attached any later, the listener would miss the first keys typed there.
  useLayoutEffect(() => {
    const keyDown = (event: KeyboardEvent) => {
      if (event.isComposing) return
      goOn()
      // any key dismisses the feedback card
      if (!event.repeat) shownCard.set(undefined)
      const used = handlers.some((handle) => handle(event))
      if (used) event.stopImmediatePropagation()
      // the browser's own help, find and caret keys would only startle a shopkeeper
      if (used || /^F(?:[1346789]|10)$/.test(event.key)) event.preventDefault()
    }
    window.addEventListener('keydown', keyDown, { capture: true })
    window.addEventListener('mousedown', goOn, { capture: true })
    window.addEventListener('focusin', noteFocus)
    window.addEventListener('focusout', noteBlur)
    return () => {
      window.removeEventListener('keydown', keyDown, { capture: true })
      window.removeEventListener('mousedown', goOn, { capture: true })
      window.removeEventListener('focusin', noteFocus)
      window.removeEventListener('focusout', noteBlur)
    }
  }, [])
}

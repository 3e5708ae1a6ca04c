import { useEffect } from 'react'

const events = ['mousedown', 'click'] as const

/**
 * Many people double-click everything. When the first click opens or closes a dialog or a page, the second would land
 * on whatever is now under the pointer: the backdrop, "Confirm Sale". So it is ignored once the first one's target is
 * covered or gone. A menu entry takes one click only: the menu stays in sight beside the page that it opens.
 */
export function useDoubleClickGuard(): void {
  useEffect(() => {
    let first: Element | undefined
    const guard = (event: MouseEvent) => {
      const { target, detail: clicks } = event
      if (clicks === 1 && event.type === 'mousedown' && target instanceof Element) {
        first = target.closest('button') ?? target
      }
      if (clicks < 2 || !first || (first.isConnected && !first.closest('[inert], [data-command]'))) return
      event.preventDefault()
      event.stopPropagation()
    }
    for (const name of events) window.addEventListener(name, guard, { capture: true })
    return () => {
      for (const name of events) window.removeEventListener(name, guard, { capture: true })
    }
  }, [])
}

import { type RefObject, useLayoutEffect, useState, useSyncExternalStore } from 'react'

/** Whether the window is narrower than so many px; 0 is never. */
export function useNarrowerThan(width: number): boolean {
  return useSyncExternalStore(follow, () => window.innerWidth < width)
}

/** Windows below this many px show the phone's layout. Style sheets write it as `width < 900px`. */
export const phoneBelow = 900

export const useIsPhone = (): boolean => useNarrowerThan(phoneBelow)

function follow(listener: () => void): () => void {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}

/**
 * The width an element has on the page, in px; 0 until it is laid out. Components that change their form go by it.
 * An element that is hidden keeps its last width, so that a tab comes back as it was left.
 */
export function useOwnWidth(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(0)
  useLayoutEffect(() => {
    const own = element.current
    if (!own) return
    const measure = () => {
      if (own.clientWidth > 0) setWidth(own.clientWidth)
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(own)
    return () => observer.disconnect()
  }, [element])
  return width
}

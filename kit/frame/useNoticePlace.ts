import { type RefObject, useLayoutEffect } from 'react'
import { useIsActive } from './Stage.tsx'

const APART = 14

/**
 * Keeps notices where nothing is read or pressed: at the foot of what the page marks with `data-notice-place`, or else
 * above what stands at the foot of the page. A mark in something that scrolls away with `data-scrolls` does not count.
 */
export function useNoticePlace(page: RefObject<HTMLElement | null>): void {
  const active = useIsActive()
  useLayoutEffect(() => {
    const own = page.current
    if (!active || !own) return
    const measure = () => {
      const place = [...own.querySelectorAll('[data-notice-place]:not([data-scrolls] *)')].at(-1)
      if (place) observer.observe(place)
      const { left, right, bottom } = (place ?? own).getBoundingClientRect()
      const foot = own.querySelector(':scope > footer')?.getBoundingClientRect().top ?? bottom
      const apart = place ? 0 : APART
      setRoom('left', left + apart)
      setRoom('right', window.innerWidth - right + apart)
      setRoom('bottom', window.innerHeight - (place ? bottom : foot) + apart)
    }
    // each part of the page changes its height when another comes or goes
    const observer = new ResizeObserver(measure)
    for (const part of [own, ...own.children]) observer.observe(part)
    measure()
    return () => observer.disconnect()
  }, [active, page])
}

function setRoom(side: string, pixels: number): void {
  const root = document.documentElement.style
  const room = `${Math.max(0, Math.round(pixels))}px`
  // writing it makes the browser look through the whole page again
  if (root.getPropertyValue(`--notices-${side}`) !== room) root.setProperty(`--notices-${side}`, room)
}

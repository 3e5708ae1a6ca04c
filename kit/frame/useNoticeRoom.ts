import { type RefObject, useLayoutEffect } from 'react'
import { useIsActive } from './Stage.tsx'

/** Keeps notices above what stands at the foot of the page in use: its main button may not lie under them. */
export function useNoticeRoom(page: RefObject<HTMLElement | null>): void {
  const active = useIsActive()
  useLayoutEffect(() => {
    const own = page.current
    if (!active || !own) return
    const root = document.documentElement.style
    const measure = () => {
      const foot = own.querySelector(':scope > footer')
      const top = foot ? foot.getBoundingClientRect().top : own.getBoundingClientRect().bottom
      const room = `${Math.max(0, Math.round(window.innerHeight - top))}px`
      if (root.getPropertyValue('--foot-bar') !== room) root.setProperty('--foot-bar', room)
    }
    // each part of the page changes its height when another comes or goes
    const observer = new ResizeObserver(measure)
    for (const part of [own, ...own.children]) observer.observe(part)
    measure()
    return () => observer.disconnect()
  }, [active, page])
}

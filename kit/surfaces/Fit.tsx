import { type ReactNode, useLayoutEffect, useRef } from 'react'

/** Keeps a figure on one line: too long for its place, it shrinks, to 60 % at most. */
export function Fit({ children }: { children: ReactNode }) {
  const room = useRef<HTMLDivElement>(null)
  const figure = useRef<HTMLSpanElement>(null)

  // without dependencies: any new figure may need another size
  useLayoutEffect(() => shrink(room.current!, figure.current!))
  useLayoutEffect(() => {
    const own = room.current!
    const observer = new ResizeObserver(() => shrink(own, figure.current!))
    observer.observe(own)
    return () => observer.disconnect()
  }, [])

  return (
    <div ref={room} style={{ minWidth: 0, overflow: 'hidden', whiteSpace: 'nowrap' }}>
      <span ref={figure} style={{ display: 'inline-block' }}>
        {children}
      </span>
    </div>
  )
}

function shrink(room: HTMLElement, figure: HTMLElement): void {
  figure.style.fontSize = ''
  const needed = figure.offsetWidth
  const share = room.clientWidth / needed
  if (needed > 0 && share < 1) figure.style.fontSize = `${Math.max(0.6, share) * 100}%`
}

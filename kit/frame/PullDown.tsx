/*
 * Wraps scrolling content and turns a downward drag begun at its top into a call of `onRefresh`.
 * Touch start sets the origin, moves turn the distance into a fraction from 0 to 1, and release
 * acts on that fraction. The element is also registered in `shownPages`, by which notices find
 * their place.
 */
import { type ReactNode, type TouchEvent, useRef, useState } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import { shownPages } from './noticePlace.ts'
import css from './PullDown.module.css'
import { useRegistered } from './screenRegistry.ts'

/** Pixels that the finger has to go. */
const enough = 90

interface Props {
  /** of the element that scrolls */
  className: string
  onRefresh: () => Promise<unknown>
  children: ReactNode
}

/** A scrolling page with pull-to-refresh. */
export function PullDown({ className, onRefresh, children }: Props) {
  const own = useRef<HTMLDivElement>(null)
  useRegistered(shownPages, own, { alsoCovered: true })
  const start = useRef<number>(undefined)
  const [pulled, setPulled] = useState(0)
  const [busy, setBusy] = useState(false)
  const begin = (event: TouchEvent) => {
    start.current = event.currentTarget.scrollTop <= 0 && !busy ? event.touches[0].clientY : undefined
  }
  const move = (event: TouchEvent) => {
    // 45 pixels give 0.5; 120 stay at 1, and moving up stays at 0.
    if (start.current !== undefined)
      setPulled(Math.max(0, Math.min(1, (event.touches[0].clientY - start.current) / enough)))
  }
  const end = async () => {
    setPulled(0)
    // `pulled` still holds the value of the last render, so the reset above does not hide a full
    // pull.
    if (start.current === undefined || pulled < 1) return
    setBusy(true)
    await onRefresh().finally(() => setBusy(false))
  }
  return (
    <div
      ref={own}
      className={className}
      onTouchStart={begin}
      onTouchMove={move}
      onTouchEnd={end}
      onTouchCancel={() => setPulled(0)}
    >
      {(pulled > 0.2 || busy) && (
        <div className={css.ring} data-busy={busy || undefined} style={{ opacity: busy ? 1 : pulled }}>
          <Glyph name="refresh" size={20} />
        </div>
      )}
      {children}
    </div>
  )
}

import { useVirtualizer, type Virtualizer } from '@tanstack/react-virtual'
import { type RefObject, useLayoutEffect, useState } from 'react'

/**
 * Up to this many rows are simply all drawn: the browser's own search and printing then see every row. A hundred would hold up
 * the letter that has found them.
 */
const ALL_DRAWN = 40

interface RowWindow {
  /** the rows to draw, by position */
  indexes: number[]
  /** space kept free for the rows above and below, in px */
  before: number
  after: number
  /** goes on each drawn row together with `data-index`, so that rows may differ in height */
  measure: ((row: Element | null) => void) | undefined
  show: (index: number) => void
}

/** Which rows of a long list are near the visible part. The list may stand anywhere in a scrolling page. */
export function useRowWindow(list: RefObject<HTMLElement | null>, count: number, rowHeight: number): RowWindow {
  const [scroller, setScroller] = useState<Element | null>(null)
  const [margin, setMargin] = useState(0)
  const windowed = count > ALL_DRAWN

  // No dependency list on purpose: the content above the list may have changed its height since the last render.
  useLayoutEffect(() => {
    const own = list.current
    // An empty list is measured too: when its rows arrive, only those in sight are drawn.
    if (!own || (count > 0 && !windowed)) return
    const found = scrollerOf(own)
    const top = found === document.scrollingElement ? 0 : found.getBoundingClientRect().top
    setScroller(found)
    setMargin(Math.round(own.getBoundingClientRect().top - top + found.scrollTop))
  })

  const virtualizer = useVirtualizer({
    count: windowed ? count : 0,
    getScrollElement: () => scroller,
    estimateSize: () => rowHeight,
    overscan: 8,
    scrollMargin: margin,
    initialRect: { width: 0, height: 800 },
    observeElementRect: observeSize,
    observeElementOffset: observeOffset,
    useFlushSync: false,
  })

  const show = (index: number) => {
    const row = list.current?.querySelector(`[data-index="${index}"]`)
    if (row) row.scrollIntoView({ block: 'nearest' })
    else if (windowed) virtualizer.scrollToIndex(index, { align: 'auto' })
  }

  if (!windowed) {
    return {
      indexes: Array.from({ length: count }, (_, index) => index),
      before: 0,
      after: 0,
      measure: undefined,
      show,
    }
  }
  const near = virtualizer.getVirtualItems()
  return {
    indexes: near.map((row) => row.index),
    before: near.length > 0 ? near[0].start - margin : 0,
    after: near.length > 0 ? virtualizer.getTotalSize() - (near[near.length - 1].end - margin) : count * rowHeight,
    measure: virtualizer.measureElement,
    show,
  }
}

function scrollerOf(element: HTMLElement): Element {
  for (let above = element.parentElement; above; above = above.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(above).overflowY)) return above
  }
  return document.scrollingElement ?? document.documentElement
}

// The page's own scrolling element reports neither its visible height nor its scroll events by itself.

function observeSize(
  virtualizer: Virtualizer<Element, Element>,
  tell: (size: { width: number; height: number }) => void,
) {
  const element = virtualizer.scrollElement
  if (!element) return
  const measure = () => tell({ width: element.clientWidth, height: element.clientHeight })
  measure()
  const observer = new ResizeObserver(measure)
  observer.observe(element)
  window.addEventListener('resize', measure)
  return () => {
    observer.disconnect()
    window.removeEventListener('resize', measure)
  }
}

function observeOffset(
  virtualizer: Virtualizer<Element, Element>,
  tell: (offset: number, isScrolling: boolean) => void,
) {
  const element = virtualizer.scrollElement
  if (!element) return
  const target = element === document.scrollingElement ? document : element
  const scrolled = () => tell(element.scrollTop, false)
  scrolled()
  target.addEventListener('scroll', scrolled, { passive: true })
  return () => target.removeEventListener('scroll', scrolled)
}

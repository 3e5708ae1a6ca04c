import type { RefObject } from 'react'
import { screenRegistry } from './screenRegistry.ts'

/** The pages on the screen, the innermost first; also while a dialog covers them. */
export const shownPages = screenRegistry<RefObject<HTMLElement | null>>()

const APART = 14
/** what a notice of two lines needs, in px */
const ROOM = 90

/** Where the sheet that lies at the foot of a phone begins, or the buttons of one that leaves no room over it. */
function sheetFoot(): number | undefined {
  const sheet = [...document.querySelectorAll<HTMLElement>('[role="dialog"]')].at(-1)
  const { innerHeight } = window
  if (!sheet || sheet.getBoundingClientRect().bottom < innerHeight - 1) return undefined
  const buttons = sheet.querySelector<HTMLElement>(':scope > footer')
  // by their heights, since the sheet may still be sliding in
  const top = innerHeight - sheet.offsetHeight
  return top < ROOM && buttons ? innerHeight - buttons.offsetHeight : top
}

/** Where the foot of the page is free: above its own buttons, and above what the phone's bar raises into it. */
function freeFoot(page: HTMLElement | undefined): number {
  const over = [page?.querySelector(':scope > footer'), ...document.querySelectorAll('[data-raised]')]
  const tops = over.flatMap((one) => (one?.getClientRects().length ? [one.getBoundingClientRect().top] : []))
  return Math.min(page?.getBoundingClientRect().bottom ?? window.innerHeight, ...tops)
}

/**
 * Where notices cover nothing that is read or pressed, as the `inset` of a fixed box: at the foot of what the page marks
 * with `data-notice-place`, or else above what stands at the foot of the page. A mark in something that scrolls away
 * with `data-scrolls` does not count.
 */
function noticePlace(page: HTMLElement | undefined): string {
  const sheet = sheetFoot()
  if (sheet !== undefined) return `8px ${APART}px ${window.innerHeight - sheet + APART}px`
  if (!page) return `8px ${APART}px ${window.innerHeight - freeFoot(page) + APART}px`
  const place = [...page.querySelectorAll('[data-notice-place]:not([data-scrolls] *)')].at(-1)
  const { left, right, bottom } = (place ?? page).getBoundingClientRect()
  const foot = place ? bottom : freeFoot(page)
  const apart = place ? 0 : APART
  return `8px ${window.innerWidth - right + apart}px ${window.innerHeight - foot + apart}px ${left + apart}px`
}

/** Puts a fixed box in the place for notices, and again when the page changes or its size. Returns the way to stop. */
export function keepInNoticePlace(box: HTMLElement): () => void {
  let page: HTMLElement | undefined
  let frame = 0
  // A frame later the page has taken the form for its new width.
  const placeSoon = () => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(place)
  }
  const observer = new ResizeObserver(placeSoon)
  function place(): void {
    const shown = shownPages.innermostFirst().find(({ current }) => current?.offsetParent)?.current ?? undefined
    box.style.inset = noticePlace(shown)
    if (shown === page) return
    page = shown
    observer.disconnect()
    // its content shrinks when buttons appear at its foot
    if (page) for (const part of [page, ...page.children]) observer.observe(part)
  }
  place()
  const stopFollowing = shownPages.changes.subscribe(placeSoon)
  window.addEventListener('resize', placeSoon)
  return () => {
    stopFollowing()
    window.removeEventListener('resize', placeSoon)
    observer.disconnect()
    cancelAnimationFrame(frame)
  }
}

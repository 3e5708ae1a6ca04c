import type { RefObject } from 'react'
import { screenRegistry } from './screenRegistry.ts'

/** The pages on the screen, the innermost first; also while a dialog covers them. */
export const shownPages = screenRegistry<RefObject<HTMLElement | null>>()

const APART = 14

/**
 * Where notices cover nothing that is read or pressed, as the `inset` of a fixed box: at the foot of what the page marks
 * with `data-notice-place`, or else above what stands at the foot of the page. A mark in something that scrolls away
 * with `data-scrolls` does not count.
 */
export function noticePlace(): string {
  const page = shownPages.innermostFirst().find(({ current }) => current?.offsetParent)?.current
  if (!page) return `8px ${APART}px ${APART}px`
  const place = [...page.querySelectorAll('[data-notice-place]:not([data-scrolls] *)')].at(-1)
  const { left, right, bottom } = (place ?? page).getBoundingClientRect()
  const foot = place ? bottom : (page.querySelector(':scope > footer')?.getBoundingClientRect().top ?? bottom)
  const apart = place ? 0 : APART
  return `8px ${window.innerWidth - right + apart}px ${window.innerHeight - foot + apart}px ${left + apart}px`
}

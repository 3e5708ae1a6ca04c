import { useEffect } from 'react'
import { hasOpenList } from '../keyboard/focus.ts'
import { screenRegistry, useRegistered } from './screenRegistry.ts'

interface BackHandler {
  back: () => void
  byEscape: boolean
}

const handlers = screenRegistry<BackHandler>()

/**
 * Handles "back" while `enabled`: the browser's back button or gesture and, with `byEscape`, the Escape key. Only the
 * innermost handler of the active screen is called.
 */
export function useBackRequest(back: () => void, options: { enabled?: boolean; byEscape?: boolean } = {}): void {
  useRegistered(handlers, { back, byEscape: options.byEscape ?? false }, { enabled: options.enabled })
}

/** Whether somebody took the request. */
function requestBack(byEscape = false): boolean {
  const handler = handlers.innermostFirst().find((candidate) => candidate.byEscape || !byEscape)
  handler?.back()
  return handler !== undefined
}

/** Somebody may go back so often, less one, before he touches the page again. */
const mostEntries = 5

/** Listens to the browser's back button and to Escape; the frame calls it once. */
export function useBackKeys(): void {
  useEffect(() => {
    // Extra entries are kept on top of the browser's history, so that going back pops one instead of leaving the program.
    const heldEntries = () => Number(history.state?.held ?? 0)
    const holdEntry = () => history.pushState({ held: heldEntries() + 1 }, '')
    if (heldEntries() === 0) holdEntry()
    // Safari's back gesture passes over those that were added without a touch.
    const holdAtTouch = () => {
      if (heldEntries() < mostEntries) holdEntry()
    }
    let leaving: ReturnType<typeof setTimeout> | undefined
    const goneBack = () => {
      if (requestBack()) return holdEntry()
      history.go(-heldEntries() || -1)
      // still here when there was nothing before this page
      clearTimeout(leaving)
      leaving = setTimeout(holdEntry, 500)
    }
    // a list closes itself before the event comes back up here
    let listWasOpen = false
    const noteList = () => {
      listWasOpen = hasOpenList()
    }
    const escapeKey = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.defaultPrevented || event.repeat || event.isComposing || listWasOpen) return
      if (requestBack(true)) event.preventDefault()
    }
    window.addEventListener('popstate', goneBack)
    window.addEventListener('click', holdAtTouch, { capture: true })
    window.addEventListener('keydown', noteList, { capture: true })
    window.addEventListener('keydown', escapeKey)
    return () => {
      clearTimeout(leaving)
      window.removeEventListener('popstate', goneBack)
      window.removeEventListener('click', holdAtTouch, { capture: true })
      window.removeEventListener('keydown', noteList, { capture: true })
      window.removeEventListener('keydown', escapeKey)
    }
  }, [])
}

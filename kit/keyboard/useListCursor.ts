import { useEffect, useRef, useState } from 'react'
import { useIsActive } from '../frame/Stage.tsx'
import { useSwitch } from '../kitServices.ts'
import { NAVIGATION } from '../shortcuts/shortcuts.ts'
import { isTextField } from './focus.ts'
import { isInScan } from './useScans.ts'

interface Lists {
  /** what stands in the search box */
  query: string
  /** how many rows it found */
  results: number
  /** the one that is marked until the arrows lead to another; the first unless given, -1 for none */
  marked?: number
  /** how many lines the bill has */
  lines?: number
  /** the line that was added last: the cursor begins there, until the user moves it */
  latest?: number
  pick?: (result: number) => void
  /** changes the quantity of a line by one */
  step?: (line: number, by: 1 | -1) => void
  remove?: (line: number) => void
  open?: (line: number) => void
}

type PressedKey = Pick<
  KeyboardEvent,
  'key' | 'repeat' | 'ctrlKey' | 'altKey' | 'metaKey' | 'defaultPrevented' | 'preventDefault' | 'stopPropagation'
>

/** The rows that the keyboard stands on, -1 for none. */
export interface ListCursor {
  result: number
  line: number
  /** the result to which the arrows have led */
  chosen: number | undefined
  /** off where the user has switched off the keys of lists: then no row is marked */
  isOn: boolean
  /** after a scan with the focus elsewhere: the line that it added is the one to go on with */
  toLatest: () => void
  /** for the element around the search box and its lists */
  area: { onKeyDownCapture: (event: PressedKey) => void; 'data-own-arrows': true }
  /** for the highlighted row: keeps it in sight */
  row: (highlighted: boolean) => { ref?: (element: HTMLElement | null) => void; 'data-highlighted'?: true }
}

/**
 * The keys of a counter. While something is searched, or the bill is empty, the arrows move through what was found;
 * else through the lines of the bill, where plus and minus change the quantity, Delete removes and Enter opens. Plus and
 * minus after a scan change what was scanned; an Enter too many, which many scanners send, opens nothing.
 * With text in the search box Enter is the box's own: it takes `result`.
 */
export function useListCursor(lists: Lists): ListCursor {
  const { query, results, marked = 0, lines = 0, latest = -1 } = lists
  const on = useSwitch(NAVIGATION, true)
  const [place, setPlace] = useState<{ query: string; result?: number; line?: number }>({ query })
  // what is typed or scanned next adds the line to go on with
  if (query.trim() !== '' && place.line !== undefined) setPlace({ ...place, line: undefined })
  const chosen = place.query === query ? place.result : undefined
  const result = Math.min(chosen ?? marked, results - 1)
  const line = Math.min(place.line ?? latest, lines - 1)
  const move = (change: Partial<typeof place>) => setPlace({ query, result: chosen, line: place.line, ...change })

  function inResults(key: string): boolean {
    if (results === 0) return false
    const by = { ArrowDown: 1, ArrowUp: -1 }[key]
    if (by) move({ result: hold(result + by, results) })
    else if (key === 'Enter' && query.trim() === '' && lists.pick) lists.pick(result)
    else return false
    return true
  }

  function inLines(key: string, repeat: boolean): boolean {
    const by = { ArrowDown: 1, ArrowUp: -1 }[key]
    if (by) {
      move({ line: hold(line + by, lines) })
      return true
    }
    if (line < 0) return false
    const step = steps[key]
    if (step) lists.step?.(line, step)
    else if (key === 'Escape') move({ line: -1 })
    else if (repeat) return false
    else if (key === 'Delete') lists.remove?.(line)
    else if (key === 'Enter' && lists.open && place.line !== undefined) lists.open(line)
    else return false
    return true
  }

  function onKeyDownCapture(event: PressedKey): void {
    if (!on || event.defaultPrevented || event.ctrlKey || event.altKey || event.metaKey || isInScan()) return
    const searching = query.trim() !== '' || lines === 0
    if (!(searching ? inResults(event.key) : inLines(event.key, event.repeat))) return
    event.preventDefault()
    event.stopPropagation()
  }
  useStepsAnywhere(onKeyDownCapture)

  return {
    result: on ? result : -1,
    isOn: on,
    chosen: on && chosen !== undefined ? result : undefined,
    line: on ? line : -1,
    toLatest: () => move({ line: undefined }),
    area: { onKeyDownCapture, 'data-own-arrows': true },
    row: markRow,
  }
}

/** Plus and minus mean the line wherever the mouse was pressed last: no button takes them. */
function useStepsAnywhere(takeKey: (event: PressedKey) => void): void {
  const active = useIsActive()
  const latest = useRef(takeKey)
  latest.current = takeKey
  useEffect(() => {
    if (!active) return
    const catchStep = (event: KeyboardEvent) => {
      if (/^[-+=]$/.test(event.key) && !isTextField(document.activeElement)) latest.current(event)
    }
    window.addEventListener('keydown', catchStep, { capture: true })
    return () => window.removeEventListener('keydown', catchStep, { capture: true })
  }, [active])
}

const steps: Record<string, 1 | -1> = { ArrowRight: 1, '+': 1, '=': 1, ArrowLeft: -1, '-': -1 }

const hold = (index: number, count: number) => Math.min(Math.max(index, 0), count - 1)

// a stable function, so that memoized lists do not render again because of it
const markRow: ListCursor['row'] = (highlighted) => (highlighted ? { ref: keepInSight, 'data-highlighted': true } : {})

export const keepInSight = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'nearest' })

import { isSearchField } from './focus.ts'

/** Nobody presses a key twice within so many milliseconds, but many scanners end a code with two Enters. */
const SECOND_ENTER = 80

let pressed: { element: Element | null; at: number } | undefined

/**
 * Whether this Enter still belongs to the one before. While it is held and the focus has moved on, it must not press "New Sale"
 * before the change is read; and a scanner's second one is not for what its code has opened.
 */
export function isHeldEnter({ key, repeat, timeStamp }: KeyboardEvent): boolean {
  const before = pressed
  if (key !== 'Enter') {
    pressed = undefined
    return false
  }
  if (repeat) return document.activeElement !== before?.element
  pressed = { element: document.activeElement, at: timeStamp }
  return before !== undefined && isSearchField(before.element) && timeStamp - before.at < SECOND_ENTER
}

import { isSearchField } from './focus.ts'

/** Nobody presses a key twice within so many milliseconds, but many scanners end a code with two Enters. */
const SECOND_ENTER = 80
/** Nor has anybody read so soon what a search has opened over itself, such as a bill with its payment. */
const UNREAD = 400

let pressed: { element: Element | null; at: number } | undefined

/**
 * Whether this Enter still belongs to the one before. While it is held and the focus has moved on, it must not press "New Sale"
 * before the change is read; and a second one, of a scanner or an impatient finger, is not for what a search has opened.
 */
export function isHeldEnter({ key, repeat, timeStamp }: KeyboardEvent): boolean {
  const before = pressed
  if (key !== 'Enter') {
    pressed = undefined
    return false
  }
  const element = document.activeElement
  if (repeat) return element !== before?.element
  if (before && isSearchField(before.element)) {
    const isCovered = before.element !== element && before.element.isConnected
    if (timeStamp - before.at < (isCovered ? UNREAD : SECOND_ENTER)) return true
  }
  pressed = { element, at: timeStamp }
  return false
}

import type { KeyboardEvent } from 'react'
import { focusables, isTextField } from './focus.ts'

interface Placed {
  control: HTMLElement
  box: DOMRect
}

function placedControls(): Placed[] {
  return focusables()
    .map((control) => ({ control, box: control.getBoundingClientRect() }))
    .filter(({ box }) => box.width >= 4 && box.height >= 4)
}

/** Moves the focus between the left and the right part of a screen; false where there are no two parts. */
export function jumpToPane(toLeft: boolean): boolean {
  const controls = placedControls()
  const boundary = findBoundary(controls)
  const left = controls.filter(({ box }) => box.left < boundary)
  const right = controls.filter(({ box }) => box.left >= boundary)
  if (left.length < 3 || right.length === 0) return false
  const focused = controls.find(({ control }) => control === document.activeElement)
  if (focused && focused.box.left < boundary === toLeft) return true
  const pane = toLeft ? left.filter(({ box }) => box.right > SIDE_MENU) : right
  const target = pane.find(({ control }) => isTextField(control)) ?? pane[0] ?? left[0]
  target?.control.focus()
  return true
}

/** No side menu is wider, in px; it is no pane of the work. */
const SIDE_MENU = 280

/** The x position of the widest vertical gap between the controls. */
function findBoundary(controls: Placed[]): number {
  const spans = controls.map(({ box }) => box).filter((box) => box.right > SIDE_MENU)
  let reached = SIDE_MENU
  let widest = { width: 0, middle: Number.POSITIVE_INFINITY }
  for (const { left, right } of spans.sort((a, b) => a.left - b.left)) {
    const width = left - reached
    if (reached > SIDE_MENU && width > widest.width) widest = { width, middle: reached + width / 2 }
    reached = Math.max(reached, right)
  }
  return widest.middle
}

function nearestTo(box: DOMRect, controls: Placed[]): Placed | undefined {
  const distance = (other: Placed) => Math.hypot((other.box.left - box.left) / 4, other.box.top - box.top)
  return controls.toSorted((a, b) => distance(a) - distance(b))[0]
}

/** Moves the focus to the nearest control below. */
export function stepDown(from: HTMLElement): boolean {
  const own = from.getBoundingClientRect()
  const below = placedControls().filter(({ box }) => box.top >= own.bottom)
  const next = nearestTo(own, below)
  next?.control.focus()
  return next !== undefined
}

/** Whether a control lies in the direction of an arrow key. */
const lies: Record<string, (box: DOMRect, from: DOMRect) => boolean> = {
  ArrowRight: (box, from) => box.left >= from.right,
  ArrowLeft: (box, from) => box.right <= from.left,
  ArrowDown: (box, from) => box.top >= from.bottom,
  ArrowUp: (box, from) => box.bottom <= from.top,
}

/** For an area of tiles: the arrows move the focus from one to the next. */
export function moveByArrow(event: KeyboardEvent<HTMLElement>): void {
  const liesThere = lies[event.key]
  if (!liesThere || isTextField(event.target as Element)) return
  event.preventDefault()
  const from = (event.target as Element).getBoundingClientRect()
  const isSideways = event.key === 'ArrowRight' || event.key === 'ArrowLeft'
  const there = placedControls().filter(
    ({ control, box }) =>
      event.currentTarget.contains(control) &&
      liesThere(box, from) &&
      // sideways within the row
      (!isSideways || (box.top < from.bottom && box.bottom > from.top)),
  )
  nearestTo(from, there)?.control.focus()
}

const scrolls = (area: Element) =>
  area.scrollHeight > area.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(area).overflowY)

/**
 * Scrolls the page or dialog in use by nearly its height. The browser only does so while the focus is inside of what
 * scrolls, and not from the menu, from a button at the foot, or from nowhere.
 */
export function scrollPage(focused: Element | undefined, up: boolean): boolean {
  // a list steps on by rows, and a select by its choices
  if (focused?.matches('[data-index], select')) return false
  const dialog = [...document.querySelectorAll('[role="dialog"]')].at(-1)
  const screen = dialog ?? document.querySelector('main') ?? document.body
  for (let place = focused; place && screen.contains(place); place = place.parentElement ?? undefined)
    if (scrolls(place)) return false
  const areas = [...screen.querySelectorAll('*')].filter((area) => !area.closest('[inert]') && scrolls(area))
  const size = ({ clientWidth, clientHeight }: Element) => clientWidth * clientHeight
  const [largest] = areas.sort((a, b) => size(b) - size(a))
  largest?.scrollBy({ top: (up ? -0.9 : 0.9) * largest.clientHeight })
  return largest !== undefined
}

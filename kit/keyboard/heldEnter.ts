let pressed: Element | null = null

/** Whether Enter is still held and the focus has moved on: it must not press "New Sale" before the change is read. */
export function isHeldEnter({ key, repeat }: KeyboardEvent): boolean {
  if (key !== 'Enter') return false
  if (repeat) return document.activeElement !== pressed
  pressed = document.activeElement
  return false
}

import { type DOMAttributes, useRef } from 'react'

const HELD_AFTER = 500

/** A button that does one thing when it is pressed and another when it is held, or pressed with the right button. */
export function useLongPress(press: () => void, hold?: () => void): DOMAttributes<HTMLElement> {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const held = useRef(false)
  if (!hold) return { onClick: press }
  const begin = () => {
    clearTimeout(timer.current)
    if (held.current) return
    held.current = true
    hold()
  }
  const stop = () => clearTimeout(timer.current)
  return {
    onPointerDown: ({ button }) => {
      held.current = false
      if (button === 0) timer.current = setTimeout(begin, HELD_AFTER)
    },
    onPointerUp: stop,
    onPointerLeave: stop,
    onPointerCancel: stop,
    onContextMenu: (event) => {
      event.preventDefault()
      begin()
    },
    // the click that ends a long press is none
    onClick: () => held.current || press(),
  }
}

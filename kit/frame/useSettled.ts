import { useEffect, useState } from 'react'

/**
 * The value as it is shown: it waits while a mouse button or a finger is down. A page that moves under a press takes the button
 * away from it, and the press is lost.
 */
export function useSettled<T>(value: T): T {
  const [shown, setShown] = useState(value)
  const [isPressed, setPressed] = useState(false)
  if (!isPressed && !Object.is(shown, value)) setShown(value)
  useEffect(() => {
    const press = () => setPressed(true)
    // the click itself comes after the release
    const release = () => setTimeout(() => setPressed(false))
    addEventListener('mousedown', press, true)
    addEventListener('mouseup', release, true)
    return () => {
      removeEventListener('mousedown', press, true)
      removeEventListener('mouseup', release, true)
    }
  }, [])
  return shown
}

import { useEffect, useRef } from 'react'
import { useIsActive } from '../frame/Stage.tsx'
import { isTextField } from './focus.ts'

/**
 * A scanner types its code wherever the focus happens to be, also after a press on a button. So when characters are typed
 * on this screen while no field has the focus, `focusField` is called first and gives it to the one that takes them.
 */
export function useTypeAnywhere(focusField: () => void): void {
  const active = useIsActive()
  const latest = useRef(focusField)
  latest.current = focusField
  useEffect(() => {
    if (!active) return
    const catchKey = (event: KeyboardEvent) => {
      const types = event.key.length === 1 && event.key !== ' ' && !event.ctrlKey && !event.altKey && !event.metaKey
      // the character itself is typed after this event, into whatever then has the focus
      if (types && !event.defaultPrevented && !isTextField(document.activeElement)) latest.current()
    }
    window.addEventListener('keydown', catchKey)
    return () => window.removeEventListener('keydown', catchKey)
  }, [active])
}

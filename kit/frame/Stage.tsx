import { Activity, createContext, type ReactNode, use, useEffect, useLayoutEffect, useRef } from 'react'
import { isNumberField, isSearchField } from '../keyboard/focus.ts'
import css from './Stage.module.css'

const StageContext = createContext(true)

/** Whether the component is on the active screen: not covered by a dialog or a page, and not on a hidden tab. */
export function useIsActive(): boolean {
  return use(StageContext)
}

/**
 * A page, a tab or a dialog. While another one covers it, nothing in it takes focus, clicks or keys,
 * and the field that had the focus gets it back afterwards.
 */
export function Stage({ active, children }: { active: boolean; children: ReactNode }) {
  const covered = !useIsActive()
  const own = useRef<HTMLDivElement>(null)
  const lastFocused = useRef<HTMLElement>(null)

  function giveBackFocus(): void {
    const field = lastFocused.current
    if (!field?.isConnected || own.current?.contains(document.activeElement)) return
    field.focus({ preventScroll: true })
    // who comes back types the next search or amount, not more of the last one
    if (isSearchField(field) || isNumberField(field)) field.select()
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the stage becomes the active one
  useLayoutEffect(() => {
    if (active) giveBackFocus()
  }, [active])

  // It may have become the active one while a dialog still covered it, and the field under the dialog may be gone by now.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when it comes into sight
  useEffect(() => {
    if (active && !covered && document.activeElement === document.body) giveBackFocus()
  }, [active, covered])

  return (
    <StageContext value={active && !covered}>
      <div
        ref={own}
        className={css.stage}
        inert={!active}
        onFocusCapture={(event) => {
          // ignore portals (popovers): they are gone by the time the focus is restored
          if (event.currentTarget.contains(event.target)) lastFocused.current = event.target as HTMLElement
        }}
      >
        {children}
      </div>
    </StageContext>
  )
}

/**
 * Keeps a page or tab alive while another one is shown in its place: typed text, scroll position and focus stay.
 * Its effects end while it is hidden and begin again when it is shown, so it costs nothing in the background.
 */
export function Kept({ shown, children }: { shown: boolean; children: ReactNode }) {
  return (
    <Activity mode={shown ? 'visible' : 'hidden'}>
      <Stage active={shown}>{children}</Stage>
    </Activity>
  )
}

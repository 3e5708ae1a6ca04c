import { Activity, type ReactNode } from 'react'
import { Stage } from './Stage.tsx'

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

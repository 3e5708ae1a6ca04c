import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { useBackRequest } from '../frame/backRequests.ts'
import { openLayer } from '../overlays/layers.ts'
import css from './openDrawer.module.css'

/** Shows a menu from the left edge. What is chosen in it opens once the drawer has closed. */
export async function openDrawer(draw: (close: (chosen?: () => void) => void) => ReactNode): Promise<void> {
  const chosen = await openLayer<() => void>((close) => <Drawer onDismiss={() => close()}>{draw(close)}</Drawer>)
  chosen?.()
}

function Drawer({ onDismiss, children }: { onDismiss: () => void; children: ReactNode }) {
  const own = useRef<HTMLDivElement>(null)
  useBackRequest(onDismiss, { byEscape: true })
  useLayoutEffect(() => own.current?.focus(), [])
  return (
    <div className={css.backdrop} onPointerDown={(event) => event.target === event.currentTarget && onDismiss()}>
      <div ref={own} className={css.drawer} role="dialog" aria-modal="true" aria-label="Menu" tabIndex={-1}>
        {children}
      </div>
    </div>
  )
}

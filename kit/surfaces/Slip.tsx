import type { ReactNode } from 'react'
import css from './Slip.module.css'

/** The money side of the counter: paper with a torn lower edge, as high as the room it gets. */
export function Slip({ children }: { children: ReactNode }) {
  return (
    <div className={css.shadow}>
      <div className={css.slip}>{children}</div>
    </div>
  )
}

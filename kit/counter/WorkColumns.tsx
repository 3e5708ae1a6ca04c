import { type ReactNode, useRef } from 'react'
import { useOwnWidth } from '../data/useOwnWidth.ts'
import css from './WorkColumns.module.css'

/** Narrower than this the columns stand one under the other. */
const STACKED_BELOW = 760

/**
 * The parts of a counter side by side, each as high as the page and scrolling for itself; the last one is the bill's
 * `Slip`. On narrow windows they make one long page.
 */
export function WorkColumns({ children }: { children: ReactNode }) {
  const columns = useRef<HTMLDivElement>(null)
  const width = useOwnWidth(columns)
  return (
    <div ref={columns} className={css.columns} data-stacked={(width > 0 && width < STACKED_BELOW) || undefined}>
      {children}
    </div>
  )
}

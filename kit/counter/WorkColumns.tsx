import { type ReactNode, useRef } from 'react'
import { useOwnWidth } from '../frame/widths.ts'
import type { ListCursor } from '../keyboard/useListCursor.ts'
import css from './WorkColumns.module.css'

/** The minimum widths of a column, and of a column together with the slip beside it. */
const NARROWEST = 250
const NARROWEST_PAIR = 610

/**
 * The columns of a counter, each as high as the page and with its own scrolling; the last one is the bill's `Slip`. In
 * a narrower window the others are stacked beside the slip; on a phone all are stacked.
 */
export function WorkColumns({ children }: { children: ReactNode }) {
  const columns = useRef<HTMLDivElement>(null)
  const width = useOwnWidth(columns)
  const parts = [children].flat().filter(Boolean).length
  const fitsRow = parts === 1 || width >= Math.max(parts * NARROWEST, NARROWEST_PAIR)
  const form = fitsRow ? 'row' : width >= NARROWEST_PAIR ? 'pair' : 'stack'
  return (
    <div ref={columns} className={css[form]} data-scrolls={form === 'stack' || undefined}>
      {children}
    </div>
  )
}

/** One column of a counter's work, its groups one under the other. */
export function WorkPart({ label, children }: { label: string; children: ReactNode }) {
  return (
    <section className={css.part} aria-label={label}>
      {children}
    </section>
  )
}

/** Search, tools, items and lines of a counter, one under the other. Its keys work anywhere in it. */
export function CounterWork({ keys, children }: { keys: ListCursor['area']; children: ReactNode }) {
  return (
    <div {...keys} className={css.work}>
      {children}
    </div>
  )
}

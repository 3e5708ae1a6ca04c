import type { ReactNode } from 'react'
import css from './WorkPart.module.css'

/** One column of a counter's work, its groups one under the other. */
export function WorkPart({ label, children }: { label: string; children: ReactNode }) {
  return (
    <section className={css.part} aria-label={label}>
      {children}
    </section>
  )
}

import type { ReactNode } from 'react'
import type { ListCursor } from '../keyboard/useListCursor.ts'
import css from './CounterWork.module.css'

/** Search, tools, items and lines of a counter, one under the other. Its keys work anywhere in it. */
export function CounterWork({ keys, children }: { keys: ListCursor['area']; children: ReactNode }) {
  return (
    <div {...keys} className={css.work}>
      {children}
    </div>
  )
}

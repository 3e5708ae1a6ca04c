import type { ReactNode } from 'react'
import css from './ListRow.module.css'

/** The content of a list's row side by side: a picture, the texts, amounts at the end. */
export function ListRow({ height = 52, children }: { height?: number; children: ReactNode }) {
  return (
    <div className={css.row} style={{ minHeight: height }}>
      {children}
    </div>
  )
}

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

interface CellProps {
  /** px; the same in all rows, so that their parts stand in columns */
  width: number
  align?: 'start' | 'end'
  children?: ReactNode
}

/** A part of a list's row that is as wide in every row. */
export function Cell({ width, align = 'end', children }: CellProps) {
  return <div style={{ flex: 'none', width, textAlign: align }}>{children}</div>
}

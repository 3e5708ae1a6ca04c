import type { ReactNode } from 'react'

interface Props {
  /** px; the same in all rows, so that their parts stand in columns */
  width: number
  align?: 'start' | 'end'
  children?: ReactNode
}

/** A part of a list's row that is as wide in every row. */
export function Cell({ width, align = 'end', children }: Props) {
  return <div style={{ flex: 'none', width, textAlign: align }}>{children}</div>
}

import type { CSSProperties, ReactNode } from 'react'
import css from './Grid.module.css'

interface Props {
  /** columns on a phone and from 900 px */
  columns?: [narrow: number, wide: number]
  gap?: number
  children: ReactNode
}

/** Cells of equal width and, row by row, of equal height. Tiles inside take their compact form where it gets tight. */
export function Grid({ columns: [narrow, wide] = [2, 4], gap = 12, children }: Props) {
  const style = { '--narrow': narrow, '--wide': wide, gap }
  return (
    <div className={css.grid} style={style as CSSProperties} data-compact={narrow >= 3 ? '' : undefined}>
      {children}
    </div>
  )
}

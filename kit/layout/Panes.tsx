import { type ReactNode, useRef } from 'react'
import { useOwnWidth } from '../frame/widths.ts'

interface Props {
  /** how the width is shared; equal when left out */
  shares?: number[]
  /** own width in px under which the panes stand one under the other */
  stackBelow?: number
  gap?: number
  children: ReactNode
}

/** Panes or fields side by side, one under the other where there is no space. */
export function Panes({ shares = [], stackBelow = 420, gap = 10, children }: Props) {
  const row = useRef<HTMLDivElement>(null)
  const width = useOwnWidth(row)
  const panes = [children].flat().filter(Boolean)
  const stacked = width > 0 && width < stackBelow
  const columns = panes.map((_, index) => `minmax(0, ${shares[index] ?? 1}fr)`).join(' ')
  return (
    <div ref={row} style={{ display: 'grid', gap, gridTemplateColumns: stacked ? 'minmax(0, 1fr)' : columns }}>
      {children}
    </div>
  )
}

import { type ReactNode, useRef } from 'react'
import { useOwnWidth } from '../data/useOwnWidth.ts'
import css from './WorkColumns.module.css'

const SLIP = 330
const NARROWEST = 280

/**
 * The parts of a counter side by side, each as high as the page and scrolling for itself; the last one is the bill's
 * `Slip`. Where there is no room for all, the others stand one under the other beside it, on a phone all of them.
 */
export function WorkColumns({ children }: { children: ReactNode }) {
  const columns = useRef<HTMLDivElement>(null)
  const width = useOwnWidth(columns)
  const parts = [children].flat().filter(Boolean).length
  const widthOf = (columns: number) => SLIP + (columns - 1) * NARROWEST
  const form = parts === 1 || width >= widthOf(parts) ? 'row' : width >= widthOf(2) ? 'pair' : 'stack'
  return (
    <div ref={columns} className={css[form]} data-scrolls={form === 'stack' || undefined}>
      {children}
    </div>
  )
}

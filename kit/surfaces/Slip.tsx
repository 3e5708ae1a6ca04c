import type { ReactNode } from 'react'
import css from './Slip.module.css'

interface Props {
  /** stays at the lower edge; notices appear over the free space above it */
  foot?: ReactNode
  children: ReactNode
}

/** The money side of the counter: paper with a torn lower edge, as high as the space it gets. */
export function Slip({ foot, children }: Props) {
  return (
    <div className={css.shadow}>
      <div className={css.slip}>
        <div className={css.sum} data-notice-place>
          {children}
        </div>
        {foot}
      </div>
    </div>
  )
}

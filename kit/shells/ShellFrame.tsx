import type { ReactNode } from 'react'
import css from './ShellFrame.module.css'

interface Props {
  /** the menu, where it appears beside the page */
  side: ReactNode
  top?: ReactNode
  foot?: ReactNode
  /** the pages, which take all the space that is left */
  children: ReactNode
}

/** Where menu, bars and pages stand in every shell. */
export function ShellFrame({ side, top, foot, children }: Props) {
  return (
    <div className={css.frame}>
      {side}
      <div className={css.column}>
        {top}
        <main className={css.column}>{children}</main>
        {foot}
      </div>
    </div>
  )
}

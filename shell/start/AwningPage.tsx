import type { CSSProperties, ReactNode } from 'react'
import { Awning } from '#kit/surfaces/Awning.tsx'
import css from './AwningPage.module.css'

interface Props {
  title: string
  subtitle: string
  /** widest card in pixels */
  width?: number
  /** the back button, before the title */
  leading?: ReactNode
  /** at the end of the title's line */
  mark?: ReactNode
  /** behind the card, for wide windows */
  ornament?: ReactNode
  /** under the card */
  foot?: ReactNode
  children: ReactNode
}

/** The layout of the screens before the shop opens: one card under an awning. */
export function AwningPage({ title, subtitle, width = 460, leading, mark, ornament, foot, children }: Props) {
  return (
    <main className={css.page}>
      <div className={css.cloth}>
        <Awning form="band" height={200} stripe="100vw / 21" />
      </div>
      {ornament}
      <div className={css.content} style={{ '--width': `${width}px` } as CSSProperties}>
        <header className={css.head}>
          {leading}
          <div className={css.titles}>
            <h1>{title}</h1>
            <p>{subtitle}</p>
          </div>
          {mark}
        </header>
        <div className={css.card}>{children}</div>
        {foot}
      </div>
    </main>
  )
}

import type { ReactNode } from 'react'
import css from './Settings.module.css'

interface Props {
  title?: string
  /** `SettingsRow`s, and controls in a `SettingsControl` */
  children: ReactNode
}

/** Settings that belong together. */
export function SettingsSection({ title, children }: Props) {
  return (
    <section className={css.section} aria-label={title}>
      {title && <h2>{title}</h2>}
      <div className={css.rows}>{children}</div>
    </section>
  )
}

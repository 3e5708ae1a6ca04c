import type { ReactNode } from 'react'
import { Text } from '../../kit/surfaces/Text.tsx'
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
      {title && (
        <Text as="h2" size="heading">
          {title}
        </Text>
      )}
      <div className={css.rows}>{children}</div>
    </section>
  )
}

import type { ReactNode } from 'react'
import css from './Settings.module.css'

/** A row that holds a switch or a choice. */
export function SettingsControl({ children }: { children: ReactNode }) {
  return <div className={css.control}>{children}</div>
}

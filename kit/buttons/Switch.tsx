import type { ReactNode } from 'react'
import css from './Switch.module.css'

interface Props {
  label: ReactNode
  /** a small line under the label */
  detail?: ReactNode
  on: boolean
  onChange: (on: boolean) => void
  disabled?: boolean
  /** the switch before its label: inside a toolbar */
  first?: boolean
}

/** A setting that is on or off and holds at once. */
export function Switch({ label, detail, on, onChange, disabled, first }: Props) {
  return (
    <label className={css.row} data-first={first || undefined}>
      <span className={css.texts}>
        {label}
        {detail && <small>{detail}</small>}
      </span>
      <input
        type="checkbox"
        role="switch"
        checked={on}
        aria-checked={on}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
      />
    </label>
  )
}

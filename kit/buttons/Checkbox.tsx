import type { ReactNode } from 'react'
import css from './Checkbox.module.css'

interface Props {
  label: ReactNode
  /** for a list row, whose own text names it */
  hideLabel?: boolean
  checked: boolean
  onChange: (checked: boolean) => void
  disabled?: boolean
}

/** Picks a row, or one of several things that may all be chosen. */
export function Checkbox({ label, hideLabel, checked, onChange, disabled }: Props) {
  return (
    <label className={css.box}>
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        aria-label={hideLabel && typeof label === 'string' ? label : undefined}
        onChange={(event) => onChange(event.target.checked)}
      />
      {!hideLabel && <span>{label}</span>}
    </label>
  )
}

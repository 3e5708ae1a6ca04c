import type { Choice } from '../buttons/Chips.tsx'
import { Glyph } from '../icons/Glyph.tsx'
import css from './Steps.module.css'

interface Props<Value> {
  /** what the steps belong to; read out, not shown */
  label: string
  steps: readonly Choice<Value>[]
  value: Value
  /** without it the steps can only be looked at */
  onChange?: (value: Value) => void
}

/** The stages of a piece of work in a row, those before the current one ticked. */
export function Steps<Value>({ label, steps, value, onChange }: Props<Value>) {
  const current = steps.findIndex((step) => step.value === value)
  return (
    <ol className={css.steps} aria-label={label}>
      {steps.map((step, place) => (
        <li key={step.label} data-done={place < current || undefined}>
          <button
            type="button"
            aria-current={place === current ? 'step' : undefined}
            disabled={!onChange}
            onClick={() => onChange?.(step.value)}
          >
            <span className={css.mark}>
              <Glyph name={place < current ? 'check' : (step.icon ?? 'pending')} size={16} />
            </span>
            {step.label}
          </button>
        </li>
      ))}
    </ol>
  )
}

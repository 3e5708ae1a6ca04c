import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import css from './StepBar.module.css'

interface Props {
  /** what moves through the steps; read out, not shown */
  label: string
  steps: readonly string[]
  /** the index of the step that has been reached */
  step: number
  /** one for each step: the steps are then circles on a line, ticked when they are done */
  icons?: readonly IconKey[]
  disabled?: boolean
  onChange: (step: number) => void
}

/** How far something has come. A press on any step, also an earlier one, makes it the current one. */
export function StepBar({ label, steps, step, icons, disabled, onChange }: Props) {
  return (
    <fieldset className={icons ? css.circles : css.bar} disabled={disabled} aria-label={label}>
      {steps.map((name, at) => (
        <button
          key={name}
          type="button"
          aria-current={at === step ? 'step' : undefined}
          data-done={at < step || undefined}
          onClick={() => onChange(at)}
        >
          {icons && (
            <span className={css.circle}>
              <Glyph name={at < step ? 'check' : icons[at]} size={16} />
            </span>
          )}
          {name}
        </button>
      ))}
    </fieldset>
  )
}

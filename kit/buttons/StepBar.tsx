import css from './StepBar.module.css'

interface Props {
  /** what moves through the steps; read out, not shown */
  label: string
  steps: readonly string[]
  /** the index of the step that has been reached */
  step: number
  onChange: (step: number) => void
}

/** How far something has come. A press on any step, also an earlier one, makes it the current one. */
export function StepBar({ label, steps, step, onChange }: Props) {
  return (
    <fieldset className={css.bar} aria-label={label}>
      {steps.map((name, at) => (
        <button
          key={name}
          type="button"
          aria-current={at === step ? 'step' : undefined}
          data-done={at < step || undefined}
          onClick={() => onChange(at)}
        >
          {name}
        </button>
      ))}
    </fieldset>
  )
}

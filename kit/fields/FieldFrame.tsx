import { type ReactNode, useId } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import { Spinner } from '../icons/Spinner.tsx'
import { scriptLang } from '../texts/uiText.ts'
import { classes } from '../theme/styling.ts'
import css from './FieldFrame.module.css'

/** What every field takes. */
export interface FieldProps {
  label: string
  /** keeps the label for screen readers only: search fields, table cells */
  hideLabel?: boolean
  required?: boolean
  disabled?: boolean
  /** holds a change that is not saved yet: for tables of many fields */
  isChanged?: boolean
  /** the error message under the field */
  error?: string
  /** a small line under the field */
  help?: ReactNode
}

interface Props extends FieldProps {
  /** renders the control, with the ids that link it to its label and messages */
  children: (control: ControlProps) => ReactNode
  before?: ReactNode
  after?: ReactNode
  busy?: boolean
  /** the box of a larger or a multi-line field; `main` beside a main button */
  size?: 'normal' | 'small' | 'main' | 'cash'
}

interface ControlProps {
  id: string
  className: string
  'aria-describedby': string | undefined
  'aria-invalid': true | undefined
  /** the suggestions and the walk through a form go by it */
  'data-label': string
}

/** The label, border and messages around a control, shared by all fields. */
export function FieldFrame(props: Props) {
  const { label, hideLabel, required, disabled, error, help, before, after, busy, size = 'normal' } = props
  const id = useId()
  const line = error || help
  return (
    <div className={css.field}>
      <label htmlFor={id} lang={scriptLang(label)} className={classes(css.label, hideLabel && css.hidden)}>
        {label}
        {required && (
          <span className={css.star} aria-hidden="true">
            {' *'}
          </span>
        )}
      </label>
      <div
        className={classes(css.box, css[size], props.isChanged && css.changed, error && css.wrong, disabled && css.off)}
      >
        {before}
        {props.children({
          id,
          className: css.control,
          'aria-describedby': line ? `${id}-line` : undefined,
          'aria-invalid': error ? true : undefined,
          'data-label': label,
        })}
        {busy ? <Spinner form="field" /> : after}
      </div>
      {line && (
        <p id={`${id}-line`} className={error ? css.error : css.help}>
          {error && <Glyph name="failed" size={14} />}
          {line}
        </p>
      )}
    </div>
  )
}

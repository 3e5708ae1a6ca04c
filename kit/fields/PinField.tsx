import { digitsOf } from '#core/formats/texts.ts'
import { classes } from '../theme/styling.ts'
import { Text } from '../typography/Text.tsx'
import css from './PinField.module.css'

interface Props {
  label: string
  value: string
  onChange: (digits: string) => void
  onSubmit: () => unknown
  /** why the last one was refused */
  error?: string
  disabled?: boolean
  autoFocus?: boolean
}

/** A PIN of up to 6 digits, shown as four dots. It is typed on a keyboard, or on the keys of the page. */
export const PinField = ({ label, value, onChange, onSubmit, error, ...input }: Props) => (
  <div className={css.field}>
    <label>
      <Text size="heading" as="span">
        {label}
      </Text>
      <input
        {...input}
        type="password"
        inputMode="none"
        autoComplete="off"
        data-enter="own"
        data-private=""
        value={value}
        onChange={({ currentTarget }) => onChange(digitsOf(currentTarget.value).slice(0, 6))}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          event.preventDefault()
          onSubmit()
        }}
      />
      <span className={css.dots}>
        {[1, 2, 3, 4].map((dot) => (
          <span key={dot} className={classes(value.length >= dot && css.filled)} />
        ))}
      </span>
    </label>
    <Text size="small" tone="danger">
      {error}
    </Text>
  </div>
)

import { Glyph } from '../icons/Glyph.tsx'
import { scriptLang } from '../texts/uiText.ts'
import { classes } from '../theme/styling.ts'
import { type Choice, choiceKey } from './Chips.tsx'
import css from './Segmented.module.css'

interface Props<Value> {
  /** what is chosen here; read out, not shown */
  label: string
  choices: Choice<Value>[]
  value: Value
  onChange: (value: Value) => void
  /** all of equal width, filling the place */
  wide?: boolean
  /** with `wide` in a narrow place: a longer label gets more of the width */
  uneven?: boolean
  /** as high as the field it appears beside */
  tall?: boolean
  /** Enter goes past it */
  enter?: 'skip'
}

/** Few values side by side in one band, one of them chosen. */
export function Segmented<Value>({ label, choices, value, onChange, wide, uneven, tall, enter }: Props<Value>) {
  return (
    <fieldset
      className={classes(css.band, wide && css.wide, uneven && css.uneven, tall && css.tall)}
      aria-label={label}
    >
      {choices.map((choice) => (
        <button
          key={choiceKey(choice)}
          type="button"
          data-enter={enter}
          aria-pressed={choice.value === value}
          onClick={() => onChange(choice.value)}
        >
          {choice.icon && <Glyph name={choice.icon} size={16} />}
          <span lang={scriptLang(choice.label)}>{choice.label}</span>
        </button>
      ))}
    </fieldset>
  )
}

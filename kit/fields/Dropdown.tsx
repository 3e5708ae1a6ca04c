import { type Choice, choiceKey } from '../buttons/Chips.tsx'
import { Glyph } from '../icons/Glyph.tsx'
import type { IconKey } from '../icons/IconKey.ts'
import css from './Dropdown.module.css'
import { FieldFrame, type FieldProps } from './FieldFrame.tsx'

interface Props<Value> extends FieldProps {
  choices: Choice<Value>[]
  /** a value that is not among the choices shows the first choice, or nothing with `mayBeEmpty` */
  value: Value
  onChange: (value: Value) => void
  mayBeEmpty?: boolean
  autoFocus?: boolean
  icon?: IconKey
  size?: 'normal' | 'small'
}

/** One of several values from a list that opens. */
export function Dropdown<Value>(props: Props<Value>) {
  const { choices, value, onChange, mayBeEmpty, icon } = props
  const chosen = choices.findIndex((choice) => choice.value === value)
  return (
    <FieldFrame {...props} before={icon && <Glyph name={icon} size={18} />}>
      {(control) => (
        <select
          {...control}
          className={`${control.className} ${css.select}`}
          disabled={props.disabled}
          required={props.required}
          autoFocus={props.autoFocus}
          value={chosen < 0 && !mayBeEmpty ? 0 : chosen}
          onChange={(event) => onChange(choices[Number(event.target.value)].value)}
        >
          {chosen < 0 && mayBeEmpty && <option value={-1} hidden />}
          {choices.map((choice, index) => (
            <option key={choiceKey(choice)} value={index}>
              {choice.label}
            </option>
          ))}
        </select>
      )}
    </FieldFrame>
  )
}

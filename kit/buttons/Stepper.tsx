import { type MouseEvent, useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { decimalText, fieldProblem, typedNumber } from '../formats/typedNumber.ts'
import { Glyph } from '../icons/Glyph.tsx'
import { replacedByTyping } from '../keyboard/focus.ts'
import css from './Stepper.module.css'

interface Props {
  /** what is counted, for a screen reader: "Cheeni" */
  label: string
  value: number
  onChange: (value: number) => void
  min?: number
  max?: number
  step?: number
  /** there is no half of one */
  whole?: boolean
  /** 0 takes nothing off the page, so it counts while it is typed */
  staysAtZero?: boolean
  /** makes the quantity a button that calls this, instead of an input */
  onOpen?: () => void
}

/** A quantity between minus and plus; it can also be typed. Enter, on its way through a form, passes both buttons. */
export function Stepper({ label, value, onChange, min = 0, max = Infinity, step = 1, ...props }: Props) {
  const { whole, staysAtZero, onOpen } = props
  // as it is typed, until the field is left; what is no number stays, and stops a save
  const [typed, setTyped] = useState<string>()
  const problemOf = (text: string) => fieldProblem(text, { whole })
  const problem = problemOf(typed ?? '')
  const set = (next: number) => {
    const held = Math.min(max, Math.max(min, roundTo3Decimals(next)))
    if (held !== value) onChange(held)
  }
  const finish = () => {
    if (problem) return
    const number = typedNumber(typed ?? '')
    setTyped(undefined)
    if (number !== undefined) set(number)
  }
  const stepBy = (by: number) => {
    setTyped(undefined)
    set(value + by)
  }
  return (
    <div className={css.stepper}>
      <button
        type="button"
        data-enter="skip"
        aria-label={`${label}: −`}
        disabled={value <= min}
        onMouseDown={keepFocus}
        onClick={() => stepBy(-step)}
      >
        <Glyph name="minus" size={16} />
      </button>
      {onOpen ? (
        <button type="button" className={css.value} aria-label={`${label}: ${quantityText(value)}`} onClick={onOpen}>
          {quantityText(value)}
        </button>
      ) : (
        <input
          inputMode="decimal"
          data-number={problem ?? ''}
          aria-label={label}
          aria-invalid={problem ? true : undefined}
          title={problem}
          value={typed ?? quantityText(value)}
          {...replacedByTyping}
          onChange={(event) => {
            const text = decimalText(event.target.value)
            setTyped(text)
            const number = problemOf(text) ? undefined : typedNumber(text)
            // 0 takes a line off a bill, and 0.5 only begins like it
            if (number || (staysAtZero && number === 0)) set(number)
          }}
          onBlur={finish}
          onKeyDown={({ key, currentTarget: field }) => {
            if (key !== 'Enter') return
            finish()
            // the next typed quantity takes the place of this one
            requestAnimationFrame(() => field.select())
          }}
        />
      )}
      <button
        type="button"
        data-enter="skip"
        aria-label={`${label}: +`}
        disabled={value >= max}
        onMouseDown={keepFocus}
        onClick={() => stepBy(step)}
      >
        <Glyph name="add" size={16} />
      </button>
    </div>
  )
}

/** A press with the mouse leaves the focus where it was, or the next Enter would count one more. A typed quantity is taken first. */
function keepFocus(event: MouseEvent): void {
  event.preventDefault()
  const field = document.activeElement
  if (field instanceof HTMLInputElement && 'number' in field.dataset) field.blur()
}

/*
 * Draws a row of tabs whose open one the parent holds: a click or an arrow key only reports a
 * value through `onChange`, and `value` coming back moves the selection. Only the selected tab can
 * be reached with the Tab key.
 */
import type { KeyboardEvent } from 'react'
import { Glyph } from '../icons/Glyph.tsx'
import { type Choice, choiceKey } from './Chips.tsx'
import css from './Tabs.module.css'

interface Props<Value> {
  label: string
  /** a number in brackets at a label's end is shown as its count: "Pending (12)" */
  choices: Choice<Value>[]
  value: Value
  onChange: (value: Value) => void
}

/** The sections of a page, the open one underlined. */
export function Tabs<Value>({ label, choices, value, onChange }: Props<Value>) {
  return (
    <div className={css.tabs} role="tablist" aria-label={label} onKeyDown={walk}>
      {choices.map((choice) => {
        const selected = choice.value === value
        const [text, count] = splitCount(choice)
        return (
          <button
            key={choiceKey(choice)}
            type="button"
            role="tab"
            aria-selected={selected}
            tabIndex={selected ? 0 : -1}
            onClick={() => onChange(choice.value)}
          >
            {choice.icon && <Glyph name={choice.icon} size={16} />}
            {text}
            {count !== undefined && <b>{count}</b>}
          </button>
        )
      })}
    </div>
  )
}

function splitCount({ label, count }: Choice<unknown>): [string, number | undefined] {
  // "Pending (12)" gives "Pending" and 12. A label that is only "(12)" does not match, as text
  // must stand before the bracket, and stays whole.
  const [, text, number] = label.match(/^(.*\S)\s*\((\d+)\)\s*$/) ?? []
  // A `count` set on the choice wins, and the label then keeps its brackets.
  return text && count === undefined ? [text, Number(number)] : [label, count]
}

/** Left and right go to the next tab and open it. */
function walk(event: KeyboardEvent<HTMLDivElement>) {
  const step = event.key === 'ArrowRight' ? 1 : event.key === 'ArrowLeft' ? -1 : 0
  if (!step) return
  const tabs = [...event.currentTarget.querySelectorAll('button')]
  // Adding the length wraps Left on the first of three tabs to the last: (0 - 1 + 3) % 3 = 2.
  const next = tabs[(tabs.indexOf(document.activeElement as HTMLButtonElement) + step + tabs.length) % tabs.length]
  event.preventDefault()
  next.focus()
  next.click()
}

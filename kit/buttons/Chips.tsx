import type { ReactNode } from 'react'
import type { IconKey } from '../icons/IconKey.ts'
import { classes } from '../theme/styling.ts'
import { Chip } from './Chip.tsx'
import css from './Chips.module.css'

/** One of several values the user can choose from. */
export interface Choice<Value> {
  value: Value
  label: string
  icon?: IconKey
  /** on a chip, in place of the icon: a logo */
  picture?: ReactNode
  /** a number after the label: what is waiting behind it */
  count?: number
}

/** Tells the choices of a list apart. A value that is an object has no text of its own, so the label stands for it. */
export const choiceKey = ({ value, label }: Choice<unknown>): string =>
  typeof value === 'object' ? label : String(value)

/** Choices that are shown as they are stored. */
export const textChoices = <Text extends string = string>(texts: readonly Text[]): Choice<Text>[] =>
  texts.map((text) => ({ value: text, label: text }))

interface Props<Value> {
  /** what is chosen here; read out, not shown */
  label: string
  choices: readonly Choice<Value>[]
  value: Value
  onChange: (value: Value) => void
  /** `solid` for the sections of a page, `tile` for equal tiles with the icon above, `amount` for three sums in a row */
  form?: 'tint' | 'solid' | 'tile' | 'amount'
  /** on one line that scrolls sideways, instead of wrapping */
  oneLine?: boolean
  /** for the chosen one */
  autoFocus?: boolean
  /** Enter goes past them: for amounts that fill the field before */
  enter?: 'skip'
  /** further chips after the choices */
  children?: ReactNode
}

/** What is chosen must not begin beyond the right edge. */
function showChosen(row: HTMLElement | null) {
  const chosen = row?.querySelector('[aria-pressed="true"]')
  if (!row || !chosen) return
  row.scrollLeft += Math.max(0, chosen.getBoundingClientRect().right - row.getBoundingClientRect().right)
}

/** Separate chips, one of them chosen: filters, categories, ways to pay. */
export function Chips<Value>({
  label,
  choices,
  value,
  onChange,
  form,
  oneLine,
  autoFocus,
  enter,
  children,
}: Props<Value>) {
  return (
    <fieldset
      ref={oneLine ? showChosen : undefined}
      className={classes(css.chips, oneLine && css.oneLine, form === 'amount' && css.amounts)}
      aria-label={label}
    >
      {choices.map((choice) => (
        <Chip
          key={choiceKey(choice)}
          label={choice.label}
          icon={choice.icon}
          picture={choice.picture}
          count={choice.count}
          form={form}
          selected={choice.value === value}
          autoFocus={autoFocus && choice.value === value}
          enter={enter}
          onPress={() => onChange(choice.value)}
        />
      ))}
      {children}
    </fieldset>
  )
}

/** Chips that are each on or off by themselves, or that each do something. */
export function ChipGroup({ label, children }: { label: string; children: ReactNode }) {
  return (
    <fieldset className={css.chips} aria-label={label} data-each>
      {children}
    </fieldset>
  )
}

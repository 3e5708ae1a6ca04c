import { memo, type ReactNode, useEffect, useRef } from 'react'
import { Stepper } from '../buttons/Stepper.tsx'
import type { ListCursor } from '../keyboard/useListCursor.ts'
import { Money } from '../surfaces/Money.tsx'
import css from './BillLines.module.css'
import { useSwipeAway } from './useSwipeAway.ts'

export interface BillLineView {
  key: number
  name: string
  /** rate and quantity in words */
  detail: string
  quantity: number
  /** what minus and plus change it by */
  step: number
  amount: number
}

interface Props {
  label: string
  lines: readonly BillLineView[]
  /** place of the line that the keyboard stands on; -1 for none */
  highlighted: number
  row: ListCursor['row']
  /** the line that was changed last */
  latest?: number
  onChange: (key: number, quantity: number) => void
  /** the user presses the quantity */
  onQuantity: (key: number) => void
  /** the user presses name or rate */
  onOpen?: (key: number) => void
  onRemove: (key: number) => void
  /** stands there while the bill has no lines */
  empty: ReactNode
}

/** The goods on a bill, with their quantities and what they cost. They share the height there is. */
export const BillLines = memo(function BillLines({ label, lines, empty, ...shared }: Props) {
  if (lines.length === 0) return <div className={css.empty}>{empty}</div>
  return (
    <ul className={css.lines} aria-label={label} style={{ maxHeight: `calc(${lines.length} * var(--tallest))` }}>
      {lines.map((line, place) => (
        <BillLine key={line.key} line={line} place={place} {...shared} />
      ))}
    </ul>
  )
})

interface LineProps extends Omit<Props, 'label' | 'lines' | 'empty'> {
  line: BillLineView
  place: number
}

function BillLine({ line, place, highlighted, row, latest, onChange, onQuantity, onOpen, onRemove }: LineProps) {
  const { key, name, detail, quantity, step, amount } = line
  const own = useRef<HTMLLIElement>(null)
  const swipe = useSwipeAway(own, () => onRemove(key))
  const isLatest = key === latest
  // a new line may lie below the visible ones
  useEffect(() => {
    if (isLatest) own.current?.scrollIntoView({ block: 'nearest' })
  }, [isLatest])
  const { ref, ...mark } = row(place === highlighted)
  const texts = (
    <>
      <span className={css.name}>{name}</span>
      <span className={css.detail}>{detail}</span>
    </>
  )
  return (
    <li
      ref={(element) => {
        own.current = element
        ref?.(element)
      }}
      className={css.line}
      data-latest={isLatest || undefined}
      {...mark}
      {...swipe}
    >
      {onOpen ? (
        <button type="button" className={css.texts} onClick={() => onOpen(key)}>
          {texts}
        </button>
      ) : (
        <div className={css.texts}>{texts}</div>
      )}
      <Stepper
        label={name}
        value={quantity}
        step={step}
        onChange={(next) => onChange(key, next)}
        onOpen={() => onQuantity(key)}
      />
      <span className={css.amount}>
        <Money amount={amount} decimals={2} />
      </span>
    </li>
  )
}

import { memo, type ReactNode, useEffect, useRef } from 'react'
import { Button } from '../buttons/Button.tsx'
import { Chip } from '../buttons/Chip.tsx'
import { Chips, type Choice } from '../buttons/Chips.tsx'
import { Stepper } from '../buttons/Stepper.tsx'
import type { ListCursor } from '../keyboard/useListCursor.ts'
import { classes } from '../theme/styling.ts'
import { Money, Price } from '../typography/Money.tsx'
import { Pill } from '../typography/Pill.tsx'
import css from './BillLines.module.css'
import { useSwipeAway } from './useSwipeAway.ts'

export interface BillLineView {
  key: number
  name: string
  /** rate and quantity in words */
  detail: string
  /** in red under the detail, such as that the stock is short */
  warning?: string
  quantity: number
  /** what minus and plus change it by */
  step: number
  amount: number
  /** the units the item is sold in: chips for several, a plain tag for one */
  units?: readonly Choice<string>[]
  /** `value` of the line's unit */
  unit?: string
  /** a chip after the units, such as the shade of a paint */
  tag?: { label: string; onPress: () => void }
  /** under the quantity, such as "= 24 pcs" */
  quantityNote?: string
  /** shown in a column of its own; pressing it calls `onOpen` */
  rate?: number
  /** the user typed this rate: it is bold */
  isOwnRate?: boolean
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
  onUnit?: (key: number, unit: string) => void
  onRemove: (key: number) => void
  /** stands there while the bill has no lines */
  empty: ReactNode
}

/**
 * The goods on a bill, with their quantities and what they cost.
 * Lines with units or a rate form a table, with line numbers and remove buttons.
 */
export const BillLines = memo(function BillLines({ label, lines, empty, ...shared }: Props) {
  if (lines.length === 0) return <div className={css.empty}>{empty}</div>
  const isTable = lines.some(({ units, rate }) => units || rate !== undefined)
  const maxHeight = isTable ? undefined : `calc(${lines.length} * var(--tallest))`
  return (
    <ul className={classes(css.lines, isTable && css.table)} aria-label={label} style={{ maxHeight }}>
      {lines.map((line, place) => (
        <BillLine key={line.key} line={line} place={place} isTable={isTable} {...shared} />
      ))}
    </ul>
  )
})

interface LineProps extends Omit<Props, 'label' | 'lines' | 'empty'> {
  line: BillLineView
  place: number
  isTable: boolean
}

function BillLine(props: LineProps) {
  const { line, place, isTable, highlighted, row, latest, onChange, onQuantity, onOpen, onRemove } = props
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
      {line.warning && <span className={classes(css.detail, css.warning)}>{line.warning}</span>}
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
      {isTable && <UnitChoice {...props} />}
      <div className={css.quantity}>
        <Stepper
          label={name}
          value={quantity}
          step={step}
          onChange={(next) => onChange(key, next)}
          onOpen={() => onQuantity(key)}
        />
        {line.quantityNote && <span className={css.detail}>{line.quantityNote}</span>}
      </div>
      {isTable && <Rate {...props} />}
      <span className={css.amount}>
        <Money amount={amount} decimals={isTable && Number.isInteger(amount) ? 0 : 2} />
      </span>
      {isTable && (
        <span className={css.remove}>
          <Button
            label={`${name} hatayein`}
            icon="close"
            iconOnly
            kind="quiet"
            size="small"
            onPress={() => onRemove(key)}
          />
        </span>
      )}
    </li>
  )
}

function UnitChoice({ line: { key, name, units = [], unit = '', tag }, onUnit }: LineProps) {
  return (
    <div className={css.units}>
      {units.length === 1 && <Pill>{units[0].label}</Pill>}
      {units.length > 1 && (
        <Chips label={`${name}: unit`} choices={units} value={unit} onChange={(next) => onUnit?.(key, next)} />
      )}
      {tag && <Chip {...tag} />}
    </div>
  )
}

function Rate({ line: { key, name, rate, isOwnRate }, onOpen }: LineProps) {
  if (rate === undefined) return null
  return (
    <button
      type="button"
      className={classes(css.rate, isOwnRate && css.ownRate)}
      title={`${name}: rate`}
      disabled={!onOpen}
      onClick={() => onOpen?.(key)}
    >
      <Price amount={rate} />
    </button>
  )
}

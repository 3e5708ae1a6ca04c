import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react'
import { Button } from '../buttons/Button.tsx'
import type { Choice } from '../buttons/Chips.tsx'
import { DateField } from '../fields/DateField.tsx'
import { Dropdown } from '../fields/Dropdown.tsx'
import { FieldButton } from '../fields/FieldButton.tsx'
import { NumberField } from '../fields/NumberField.tsx'
import { TextField } from '../fields/TextField.tsx'
import { useOwnWidth } from '../frame/widths.ts'
import { Text } from '../typography/Text.tsx'
import css from './RowTable.module.css'

/** What stands in one column of the rows. Typed values stay texts; `typedNumber` reads the numbers. */
export interface RowField<Row> {
  key: keyof Row & string
  label: string
  kind?: 'text' | 'number' | 'date' | 'choice'
  choices?: Choice<string>[]
  hint?: string
  /** px; without it the column shares what is left */
  width?: number
  flex?: number
  /** takes a whole line where the row is a card */
  wide?: boolean
  /** draws the cell itself: a sum of the row, a picker */
  draw?: (row: Row, change: (values: Partial<Row>) => void) => ReactNode
}

interface Props<Row> {
  fields: readonly RowField<Row>[]
  rows: readonly Row[]
  onChange: (rows: Row[]) => void
  /** a new row */
  blank: () => Row
  /** a new row takes these from the one above it */
  repeat?: readonly (keyof Row)[]
  /** names the rows: "Item", "Passenger" */
  noun: string
  /** in place of "Item add karein" */
  addLabel?: string
  /** sums under the rows, by what is typed */
  totals?: (rows: readonly Row[]) => ReactNode
  /** so many rows stay */
  atLeast?: number
}

const CARDS_BELOW = 700

/**
 * Rows that are typed in one after the other. Enter goes from cell to cell and after the last one to a new row,
 * up and down stay in the column, Ctrl+Delete removes the row.
 */
export function RowTable<Row>(props: Props<Row>) {
  const { fields, rows, onChange, repeat = [], noun, atLeast = 0 } = props
  const table = useRef<HTMLDivElement>(null)
  const asCards = useOwnWidth(table) < CARDS_BELOW
  const goTo = useCellFocus(table)

  const add = () => {
    const last = rows.at(-1)
    const kept = last && Object.fromEntries(repeat.map((key) => [key, last[key]]))
    onChange([...rows, { ...props.blank(), ...kept }])
    goTo(rows.length, 0)
  }
  const remove = (index: number) => {
    if (rows.length <= atLeast) return
    onChange(rows.filter((_, other) => other !== index))
    goTo(Math.min(index, rows.length - 2), 0)
  }
  const walk = (event: KeyboardEvent) => {
    const cell = (event.target as HTMLElement).closest<HTMLElement>('[data-cell]')
    if (!cell || event.target instanceof HTMLSelectElement) return
    const [row, column] = cell.dataset.cell!.split(',').map(Number) as [number, number]
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (event.key === 'Delete' && event.ctrlKey) remove(row)
    else if (step && row + step >= 0 && row + step < rows.length) goTo(row + step, column)
    else return
    event.preventDefault()
  }
  const columns = fields.map(({ width, flex = 1 }) => (width ? `${width}px` : `minmax(0, ${flex}fr)`)).join(' ')

  return (
    <div className={css.rows}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys of the fields inside, gathered in one place */}
      <div ref={table} className={asCards ? css.cards : css.table} onKeyDown={walk}>
        {!asCards && rows.length > 0 && (
          <div className={css.head} style={{ gridTemplateColumns: `${columns} 34px` }} aria-hidden="true">
            {fields.map((field, column) => (
              <span key={column} data-kind={field.kind}>
                {field.label}
              </span>
            ))}
          </div>
        )}
        {rows.map((row, index) => (
          <fieldset
            key={index}
            className={css.row}
            style={asCards ? undefined : { gridTemplateColumns: `${columns} 34px` }}
            aria-label={`${noun} ${index + 1}`}
          >
            {fields.map((field, column) => (
              <div key={column} data-cell={`${index},${column}`} data-kind={field.kind} data-wide={field.wide}>
                <Cell
                  field={field}
                  row={row}
                  labelled={asCards}
                  change={(values) =>
                    onChange(rows.map((other, at) => (at === index ? { ...other, ...values } : other)))
                  }
                  // only the last field handles Enter itself; in all others it moves to the next field
                  onSubmit={index === rows.length - 1 && column === lastTyped(fields) ? add : undefined}
                />
              </div>
            ))}
            {rows.length > atLeast && (
              <FieldButton
                icon="delete"
                label={`${noun} ${index + 1} hatayein`}
                mouseOnly
                onPress={() => remove(index)}
              />
            )}
          </fieldset>
        ))}
      </div>
      <div className={css.foot}>
        <Button size="small" icon="add" label={props.addLabel ?? `${noun} add karein`} onPress={add} />
        {props.totals && <div className={css.totals}>{props.totals(rows)}</div>}
      </div>
    </div>
  )
}

const lastTyped = <Row,>(fields: readonly RowField<Row>[]) =>
  fields.findLastIndex(({ draw, kind }) => !draw && kind !== 'choice' && kind !== 'date')

interface CellProps<Row> {
  field: RowField<Row>
  row: Row
  labelled: boolean
  change: (values: Partial<Row>) => void
  onSubmit?: () => void
}

function Cell<Row>({ field, row, labelled, change, onSubmit }: CellProps<Row>) {
  const { key, label, hint, kind = 'text' } = field
  if (field.draw) {
    return (
      <>
        {labelled && <Text size="label">{label}</Text>}
        {field.draw(row, change)}
      </>
    )
  }
  const shared = {
    label,
    hideLabel: !labelled,
    value: String(row[key] ?? ''),
    onChange: (value: string) => change({ [key]: value } as Partial<Row>),
  }
  if (kind === 'choice') return <Dropdown {...shared} choices={field.choices ?? []} size="small" />
  if (kind === 'date') return <DateField {...shared} />
  const typed = { ...shared, hint, size: 'small', onSubmit } as const
  return kind === 'number' ? <NumberField {...typed} /> : <TextField {...typed} />
}

/** Focuses a cell, even one that appears only with the next render. */
function useCellFocus(table: React.RefObject<HTMLElement | null>) {
  const wanted = useRef<string>(undefined)
  const tryFocus = () => {
    const control = table.current?.querySelector<HTMLInputElement>(
      `[data-cell="${wanted.current}"] :is(input, select, button)`,
    )
    if (!wanted.current || !control) return
    wanted.current = undefined
    control.focus()
    if (control instanceof HTMLInputElement) control.select()
  }
  useLayoutEffect(tryFocus)
  return (row: number, column: number) => {
    wanted.current = `${row},${column}`
    tryFocus()
  }
}

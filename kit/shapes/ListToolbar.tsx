import { type RefObject, useRef } from 'react'
import { Chips, type Choice } from '../buttons/Chips.tsx'
import { DateRangeBar } from '../fields/DateRangeBar.tsx'
import { Dropdown } from '../fields/Dropdown.tsx'
import { FieldButton } from '../fields/FieldButton.tsx'
import { SearchField } from '../fields/SearchField.tsx'
import { cameraScan } from '../files/cameraScan.tsx'
import { focusField } from '../keyboard/focus.ts'
import { useTypeAnywhere } from '../keyboard/useTypeAnywhere.ts'
import { Stack } from '../layout/Stack.tsx'
import css from './ListToolbar.module.css'
import type { ListLimits, useFoundRows } from './useFoundRows.ts'

interface Props<Row> extends Pick<ListLimits<Row>, 'search' | 'period'> {
  list: ReturnType<typeof useFoundRows<Row>>
  /** Enter in the search field opens the row that is meant; of several the user chooses, or types another text over this one */
  onOpen?: (row: Row) => void
  /** holds the rows, to which the arrow down leads */
  rows?: RefObject<HTMLElement | null>
}

/** Search field, dates and filters of a list; `useFoundRows` keeps what is set here. */
export function ListToolbar<Row>({ list, search, period, onOpen, rows }: Props<Row>) {
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  useTypeAnywhere(() => focusField(field.current))
  if (!search && !period && list.filters.length === 0) return null
  const scan = async () => {
    const code = await cameraScan()
    if (code) list.setText(code)
  }
  const submit = () => {
    const row = list.meant()
    if (row && onOpen) onOpen(row)
    else field.current?.select()
  }
  return (
    <Stack gap={8}>
      <div className={css.limits}>
        {search && (
          // biome-ignore lint/a11y/noStaticElementInteractions: hears the arrows of the field inside
          <div
            className={css.search}
            data-own-arrows={rows && ''}
            onKeyDown={(event) => {
              if (event.key !== 'ArrowDown' || !rows) return
              event.preventDefault()
              rows.current?.querySelector<HTMLElement>('[data-index][tabindex]')?.focus()
            }}
          >
            <SearchField
              ref={field}
              label={search.hint}
              value={list.text}
              onChange={list.setText}
              suffix={search.scans && <FieldButton icon="barcode" label="Scan" mouseOnly onPress={scan} />}
              autoFocus={search.autoFocus}
              onSubmit={rows && submit}
            />
          </div>
        )}
        {period && (
          <DateRangeBar
            value={list.range}
            onChange={list.setRange}
            selected={list.period}
            periods={period.choices}
            chipsOnly={period.chipsOnly}
            {...period.words}
          />
        )}
      </div>
      {list.filters.length > 0 && (
        <div className={css.filters}>
          {list.filters.map(({ label, choices: own, value, choose, form }, index) => {
            const choices = index === 0 ? own : own.map((choice) => saysOfWhat(choice, label))
            return (
              <div key={label}>
                {form === 'dropdown' ? (
                  <Dropdown label={label} hideLabel size="small" choices={choices} value={value} onChange={choose} />
                ) : (
                  <Chips
                    label={label}
                    choices={choices}
                    value={value}
                    onChange={choose}
                    form={index === 0 ? 'solid' : 'tint'}
                    oneLine
                  />
                )}
              </div>
            )
          })}
        </div>
      )}
    </Stack>
  )
}

/** Beside another filter, "Sab" alone does not say all of what. */
const saysOfWhat = <T,>(choice: Choice<T>, filter: string): Choice<T> =>
  /^(sab|all)$/i.test(choice.label) ? { ...choice, label: `${filter}: ${choice.label}` } : choice

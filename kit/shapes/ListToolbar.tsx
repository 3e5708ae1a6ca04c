import type { ReactNode } from 'react'
import { Chips } from '../buttons/Chips.tsx'
import { DateRangeBar } from '../fields/DateRangeBar.tsx'
import { Dropdown } from '../fields/Dropdown.tsx'
import { TextField } from '../fields/TextField.tsx'
import { Stack } from '../surfaces/Stack.tsx'
import css from './ListToolbar.module.css'
import type { ListLimits, useFoundRows } from './useFoundRows.ts'

interface Props<Row> extends Pick<ListLimits<Row>, 'search' | 'period'> {
  list: ReturnType<typeof useFoundRows<Row>>
  /** at the end of the search field: a scan button */
  searchEnd?: ReactNode
}

/** Search field, dates and filters of a list; `useFoundRows` keeps what is set here. */
export function ListToolbar<Row>({ list, search, period, searchEnd }: Props<Row>) {
  if (!search && !period && list.filters.length === 0) return null
  return (
    <Stack gap={8}>
      {search && (
        <TextField
          label={search.hint}
          hideLabel
          hint={search.hint}
          icon="search"
          value={list.text}
          onChange={list.setText}
          suffix={searchEnd}
          clearable
          isPrivate
        />
      )}
      {period && <DateRangeBar value={list.range} onChange={list.setRange} />}
      {list.filters.length > 0 && (
        <div className={css.filters}>
          {list.filters.map(({ label, choices, value, choose, form }, index) => (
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
          ))}
        </div>
      )}
    </Stack>
  )
}

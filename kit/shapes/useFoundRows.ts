import { useState } from 'react'
import type { DateRange } from '../../core/formats/dates.ts'
import type { Choice } from '../buttons/Chips.tsx'
import { matchesSearch, type SearchedTexts } from '../formats/matchesSearch.ts'
import { type Period, periodRange } from '../formats/periodRange.ts'

/** One of several choices narrows the list; one without `keeps` keeps every row, and the first is chosen at the start. */
export interface ListFilter<Row> {
  /** what is filtered by; read out, not shown */
  label: string
  choices: readonly (Choice<string> & { keeps?: (row: Row) => boolean })[]
  /** chosen at the start in place of the first */
  start?: string
  /** chips unless there are many, such as months or suppliers */
  form?: 'chips' | 'dropdown'
  /** each choice shows how many rows it would keep */
  counted?: boolean
}

/** What a list can be narrowed by. */
export interface ListLimits<Row> {
  search?: {
    hint: string
    /** where the typed words are looked for */
    texts?: (row: Row) => SearchedTexts
    /** in its place: answers the rows itself, for long lists with an index of their own */
    find?: (text: string) => readonly Row[]
    /** the camera can read the code to search for */
    scans?: boolean
  }
  filters?: readonly ListFilter<Row>[]
  /** the list shows one stretch of time */
  period?: {
    dateOf: (row: Row) => number
    start: Period
  }
}

/** Keeps what the user searches and filters by, and answers the rows that are left. */
export function useFoundRows<Row>(rows: readonly Row[], limits: ListLimits<Row>) {
  const { search, filters = [], period } = limits
  const [text, setText] = useState('')
  const [chosen, setChosen] = useState<Record<string, string>>({})
  const [range, setRange] = useState<DateRange>(() => periodRange(period?.start ?? 'all'))

  // a chosen category may be gone with its last product
  const valueIn = ({ label, choices, start }: ListFilter<Row>) =>
    (choices.find(({ value }) => value === (chosen[label] ?? start)) ?? choices[0])?.value ?? ''
  const wanted = text.trim().toLowerCase()
  const tests = filters.map((filter) => filter.choices.find(({ value }) => value === valueIn(filter))?.keeps)
  const matches = matchesSearch(text)
  const inText = (row: Row) => !search?.texts || matches(...search.texts(row))
  const inRange = (row: Row) => {
    if (!period) return true
    const date = period.dateOf(row)
    return date >= range.start && date <= range.end
  }
  const searched = wanted && search?.find ? search.find(wanted) : rows
  const dated = searched.filter((row) => inRange(row) && inText(row))

  return {
    text,
    setText,
    range,
    setRange,
    found: dated.filter((row) => tests.every((keeps) => !keeps || keeps(row))),
    filters: filters.map((filter) => ({
      label: filter.label,
      form: filter.form,
      value: valueIn(filter),
      choices: filter.choices.map(({ keeps, ...choice }) => ({
        ...choice,
        count: filter.counted ? dated.filter((row) => !keeps || keeps(row)).length : choice.count,
      })),
      choose: (value: string) => setChosen({ ...chosen, [filter.label]: value }),
    })),
    /** whether anything was narrowed, so that an empty list says "not found" in place of "none yet" */
    narrowed: wanted !== '' || tests.some(Boolean),
  }
}

import { useCallback, useState } from 'react'
import { type DateRange, isWithin } from '#core/formats/dates.ts'
import type { Choice } from '../buttons/Chips.tsx'
import { type PeriodChoice, type RangeWords, rangeOf, usualPeriods } from '../fields/DateRangeBar.tsx'
import { rangeText } from '../formats/dateText.ts'
import { matchesSearch, recordMeant, type SearchedTexts } from '../formats/matchesSearch.ts'
import { periodName } from '../formats/periodRange.ts'
import { useSlicedWork } from './useSlicedWork.ts'

/** A filter of a list. A choice without `keeps` keeps every row; the first choice is selected at the start. */
export interface ListFilter<Row> {
  /** what is filtered by; read out, not shown */
  label: string
  choices: readonly (Choice<string> & { keeps?: (row: Row) => boolean })[]
  /** chosen at the start instead of the first */
  start?: string
  /** the choice, for a screen that sets it itself and follows `onChange` */
  value?: string
  /** chips unless there are many, such as months or suppliers */
  form?: 'chips' | 'dropdown'
  /** each choice shows how many rows it would keep */
  counted?: boolean
  onChange?: (value: string) => void
}

/** What a list can be narrowed by. */
export interface ListLimits<Row> {
  search?: {
    hint: string
    /** where the typed words are looked for: the row's own name or number first */
    texts?: (row: Row) => SearchedTexts
    /** for a list with its own search index: returns the matching rows */
    find?: (text: string) => readonly Row[]
    /** looked through for a whole name or number that was typed; the rows themselves unless given */
    all?: readonly Row[]
    /** rows that are found besides, by what is no text of theirs, such as bills by the goods that are scanned */
    also?: (text: string) => readonly Row[]
    /** the camera can read the code to search for */
    scans?: boolean
    autoFocus?: boolean
  }
  filters?: readonly ListFilter<Row>[]
  /** limits the list to a range of time */
  period?: {
    /** all dates of a row that belongs to several days */
    dateOf: (row: Row) => number | readonly number[]
    /** the table of periods; Aaj, Is Mahine and Sab by default */
    choices?: readonly PeriodChoice[]
    /** `value` of the period selected at the start, or its dates; the first by default */
    start?: string | DateRange
    /** leaves out the two date fields */
    chipsOnly?: boolean
    words?: RangeWords
    onChange?: (range: DateRange) => void
  }
  /**
   * Lists change their rows in place, so they are searched again whenever the screen renders. A screen that also renders
   * for other reasons (a selected row) gives a value here that changes only with its rows and filters, such as the list.
   */
  version?: unknown
}

/** What the found rows were selected by: for headings, figures and exports. */
export interface ListCriteria {
  text: string
  range: DateRange
  /** the name of the selected period, or its two dates */
  period: string
  /** the label of each filter's selected choice */
  filters: readonly string[]
  /** selects a choice of the filter with this label, for a figure that is pressed */
  choose: (filter: string, value: string) => void
}

export interface FoundRows<Row> {
  rows: readonly Row[]
  criteria: ListCriteria
  /** whether the list had any rows to search */
  hadRows: boolean
  /** by filter and choice; only for filters that are `counted` */
  counts: readonly (readonly number[] | undefined)[]
}

const allTime: PeriodChoice = { value: 'all', label: '' }

/** Holds the search text, period and filters of a list, and finds the matching rows without ever blocking typing. */
export function useFoundRows<Row>(rows: readonly Row[], limits: ListLimits<Row>) {
  const { filters = [], period, version = limits } = limits
  const [text, setText] = useState('')
  const [chosen, setChosen] = useState<Record<string, string>>({})
  // a period is kept by its name, so that "today" moves on at midnight
  const [picked, setPicked] = useState<string | DateRange | undefined>(period?.start)

  const periods = period ? (period.choices ?? usualPeriods) : [allTime]
  const named = periods.find(({ value }) => value === picked) ?? periods[0]
  const isCustom = typeof picked === 'object'
  const range = isCustom ? picked : rangeOf(named)
  // a chosen category may be gone with its last product
  const selected = filters.map(
    ({ label, choices, start, value: given }) =>
      choices.find(({ value }) => value === (given ?? chosen[label] ?? start)) ?? choices.at(0),
  )
  const criteria: ListCriteria = {
    text: text.trim(),
    range,
    period: isCustom ? rangeText(range) : periodName(named.value, named.label),
    filters: selected.map((choice) => choice?.label ?? ''),
    choose: (filter, value) => setChosen((before) => ({ ...before, [filter]: value })),
  }
  const tests = selected.map((choice) => choice?.keeps)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the other values follow from these
  const search = useCallback(
    () => findRows(rows, limits, criteria, tests),
    [rows, version, criteria.text, chosen, picked, filters.map(({ value }) => value).join()],
  )
  const { result, finish } = useSlicedWork(search)
  const setRange = (next: DateRange, choice?: PeriodChoice) => {
    setPicked(choice?.value ?? next)
    period?.onChange?.(next)
  }
  function widen(): void {
    const always = periods.find((one) => rangeOf(one).start === 0)
    if (always) setRange(rangeOf(always), always)
    const all = filters.map(({ label, choices }) => [label, choices.find(({ keeps }) => !keeps)?.value ?? ''] as const)
    setChosen(Object.fromEntries(all))
    for (const [at, { onChange }] of filters.entries()) onChange?.(all[at][1])
  }

  return {
    text,
    setText,
    range,
    period: isCustom ? undefined : named.value,
    setRange,
    /** in a long list a moment behind what was typed, and undefined until the first search has ended */
    found: result,
    /** the rows for exactly what is typed now, even if that takes a moment */
    findNow: finish,
    /** the row that Enter takes, also where filters or the period leave out the one that was typed */
    meant: (): Row | undefined =>
      recordMeant(finish().rows, text, limits.search?.texts ?? noTexts, { all: limits.search?.all ?? rows }),
    filters: filters.map((filter, index) => ({
      label: filter.label,
      form: filter.form,
      value: selected[index]?.value ?? '',
      choices: filter.choices.map(({ keeps: _, ...choice }, place) => ({
        ...choice,
        count: filter.counted ? result?.counts[index]?.[place] : choice.count,
      })),
      choose: (value: string) => {
        setChosen({ ...chosen, [filter.label]: value })
        filter.onChange?.(value)
      },
    })),
    /** looks for the text at all times and in every state; absent where only the text narrows the list */
    widen: criteria.text && (tests.some(Boolean) || range.start > 0) ? widen : undefined,
    /** whether a search or filter is set, so that an empty list says "not found" instead of "none yet" */
    narrowed: criteria.text !== '' || tests.some(Boolean),
  }
}

const noTexts = () => []

const ROWS_PER_STEP = 1000

function* findRows<Row>(
  all: readonly Row[],
  { search, filters = [], period }: ListLimits<Row>,
  criteria: ListCriteria,
  tests: readonly (((row: Row) => boolean) | undefined)[],
): Generator<void, FoundRows<Row>> {
  const { text, range } = criteria
  const candidates = text && search?.find ? search.find(text.toLowerCase()) : all
  const matches = matchesSearch(text)
  const textsOf = text && !search?.find ? search?.texts : undefined
  const others = new Set(text ? search?.also?.(text) : undefined)
  const isInRange = (at: number) => isWithin(range, at)
  const counts = filters.map(({ counted, choices }) => (counted ? choices.map(() => 0) : undefined))
  const rows: Row[] = []
  for (let index = 0; index < candidates.length; index++) {
    const row = candidates[index]
    const dates = period?.dateOf(row) ?? range.start
    if (
      (typeof dates === 'number' ? isInRange(dates) : dates.some(isInRange)) &&
      (!textsOf || others.has(row) || matches(...textsOf(row)))
    ) {
      const leftOutBy = tests.flatMap((keeps, filter) => (!keeps || keeps(row) ? [] : filter))
      if (leftOutBy.length === 0) rows.push(row)
      counts.forEach((count, filter) => {
        // a choice tells what it would find beside the other filters
        if (!count || leftOutBy.some((other) => other !== filter)) return
        for (const [place, { keeps }] of filters[filter].choices.entries()) if (!keeps || keeps(row)) count[place]++
      })
    }
    if ((index + 1) % ROWS_PER_STEP === 0) yield
  }
  return { rows, criteria, counts, hadRows: all.length > 0 }
}

import { useCallback, useState } from 'react'
import { type DateRange, isWithin } from '#core/formats/dates.ts'
import type { Choice } from '../buttons/Chips.tsx'
import { type PeriodChoice, rangeOf, usualPeriods } from '../fields/DateRangeBar.tsx'
import { rangeText } from '../formats/dateText.ts'
import { matchesSearch, recordsNamed, type SearchedTexts } from '../formats/matchesSearch.ts'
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
    /** where the typed words are looked for */
    texts?: (row: Row) => SearchedTexts
    /** instead of `texts`, for a list with its own search index: returns the matching rows */
    find?: (text: string) => readonly Row[]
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
    /** `value` of the period selected at the start; the first by default */
    start?: string
    /** leaves out the two date fields */
    chipsOnly?: boolean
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
  /** the label of the selected period, or its two dates */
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
    period: isCustom ? rangeText(range) : named.label,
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

  return {
    text,
    setText,
    range,
    period: isCustom ? undefined : named.value,
    setRange: (next: DateRange, choice?: PeriodChoice) => {
      setPicked(choice?.value ?? next)
      period?.onChange?.(next)
    },
    /** in a long list a moment behind what was typed, and undefined until the first search has ended */
    found: result,
    /** the rows for exactly what is typed now, even if that takes a moment */
    findNow: finish,
    /**
     * The one row that is meant by what is typed or scanned now: that which has it as its whole name or number, also where
     * filters or the period leave it out, or else the only one found.
     */
    meant: (): Row | undefined => {
      const { rows: found } = finish()
      const texts = limits.search?.texts
      const named = (some: readonly Row[]) => (texts ? recordsNamed(some, text, texts) : [])
      // digits alone may also be a part of a phone number, or a model: then the user chooses
      const isCode = /\d/.test(text) && /\D/.test(text.trim())
      const places = isCode
        ? [() => named(found), () => named(rows), () => found]
        : [() => named(found), () => [...new Set([...found, ...named(rows)])]]
      for (const place of places) {
        const [only, ...others] = place()
        if (only) return others.length === 0 ? only : undefined
      }
      return undefined
    },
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
    /** whether a search or filter is set, so that an empty list says "not found" instead of "none yet" */
    narrowed: criteria.text !== '' || tests.some(Boolean),
  }
}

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
  const textsOf = text ? search?.texts : undefined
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

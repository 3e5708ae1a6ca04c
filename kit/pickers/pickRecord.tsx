import type { ReactNode } from 'react'
import { type SearchedTexts, searchRecords } from '../formats/matchesSearch.ts'
import { openSheet } from '../overlays/openSheet.tsx'
import { Text } from '../typography/Text.tsx'
import { SearchList } from './SearchList.tsx'

interface RecordChoice<Record> {
  title: string
  hint: string
  records: readonly Record[]
  recordKey: (record: Record) => string | number
  /** where the typed words are looked for: the record's own name or number first */
  texts: (record: Record) => SearchedTexts
  row: (record: Record) => ReactNode
  /** heading over the records that share it; hand them in by group */
  heading?: (record: Record) => string | undefined
  limit?: number
  /** stands there when no record matches */
  none?: string
  /** the label of a first row that clears the selection; the result is then null */
  clear?: string
  opensKhata?: boolean
  /** at the end of the search field, such as a scan button */
  suffix?: (close: (record?: Record) => void) => ReactNode
  /** under the rows, by what is typed */
  more?: (text: string, close: (record?: Record) => void) => ReactNode
}

/** Lets the user search for one record. Returns undefined if cancelled, null if the selection was cleared. */
export function pickRecord<Record>(choice: RecordChoice<Record>): Promise<Record | null | undefined> {
  const { title, records, texts, heading, limit = 40, clear } = choice
  function* find(typed: string): Generator<void, (Record | null)[]> {
    const nearest = yield* searchRecords(records, typed, texts, limit)
    const found = heading ? [...Map.groupBy(nearest, heading).values()].flat() : nearest
    return clear && !typed ? [null, ...found] : found
  }
  return openSheet<Record | null>({
    title,
    width: 520,
    content: (close) => (
      <SearchList
        hint={choice.hint}
        find={find}
        texts={(record) => (record === null ? [] : texts(record))}
        foundKey={(record) => (record === null ? '' : choice.recordKey(record))}
        heading={(record) => (record === null ? undefined : heading?.(record))}
        row={(record) => (record === null ? <Text tone="muted">{clear}</Text> : choice.row(record))}
        onPick={close}
        none={() => choice.none ?? 'Kuch nahi mila'}
        opensKhata={choice.opensKhata}
        suffix={choice.suffix?.(close)}
      >
        {(text) => choice.more?.(text, close)}
      </SearchList>
    ),
  })
}

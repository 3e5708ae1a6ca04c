import { dayStart } from '#core/formats/dates.ts'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import type { FileRow } from './parseCsvRows.ts'

/** How the columns of a file are found by their headers. */
export interface SheetColumns<Field extends string> {
  /** the header words of each field, in lower case */
  words: Record<Field, readonly string[]>
  /** without these columns the file is of no use */
  required: readonly NoInfer<Field>[]
  /**
   * `equals`, `begins`, `contains`: each field takes the leftmost header that fits, even one that another field has.
   * `best`: a header serves one field; equal headers go first, then those that contain a word, earlier words first.
   */
  match: 'equals' | 'begins' | 'contains' | 'best'
  /** a header that contains one of these is never used */
  ignore?: readonly string[]
}

/** A row under the header. A missing column reads as an empty cell. */
export class SheetRow<Field extends string> {
  readonly line: number
  readonly #cells: string[]
  readonly #places: Map<Field, number>

  constructor({ line, cells }: FileRow, places: Map<Field, number>) {
    this.line = line
    this.#cells = cells
    this.#places = places
  }

  /** Whether the file has this column, even if the cell is empty. */
  has(field: Field): boolean {
    return this.#places.has(field)
  }

  text(field: Field): string {
    return this.#cells[this.#places.get(field) ?? -1]?.trim() ?? ''
  }

  /** Undefined for an empty cell and for one that is no number. Commas between thousands are allowed; with `afterCurrency` also "Rs 500/-". */
  number(field: Field, { afterCurrency = false } = {}): number | undefined {
    const text = this.text(field)
    return typedNumber(afterCurrency ? text.replace(/^(rs\.?|pkr)\s*|\/[-=]$/gi, '') : text)
  }

  /** A date cell, or a date written year first or day first, as `yyyy-MM-dd`; else undefined. */
  day(field: Field): string | undefined {
    const text = this.text(field)
    const serial = Number(text)
    // a workbook stores a date as the days since 30 December 1899
    if (serial > 20_000 && serial < 80_000) {
      return new Date(Date.UTC(1899, 11, 30 + Math.trunc(serial))).toISOString().slice(0, 10)
    }
    const parts =
      text.match(/^(\d{4})[-/](\d\d?)[-/](\d\d?)(?:$|[ T])/)?.slice(1) ??
      text
        .match(/^(\d\d?)[-/.](\d\d?)[-/.](\d{4})$/)
        ?.slice(1)
        .reverse()
    const day = parts?.map((part) => part.padStart(2, '0')).join('-')
    return day && dayStart(day) > 0 ? day : undefined
  }
}

/** Title lines may stand above the header, as in this program's own exports. */
const rowsSearchedForHeader = 10

/** The rows under the header that hold any text; undefined when no header has the required columns. */
export function sheetRows<Field extends string>(
  rows: readonly FileRow[],
  columns: SheetColumns<Field>,
): SheetRow<Field>[] | undefined {
  const headers = rows
    .slice(0, rowsSearchedForHeader)
    .map(({ cells }, index) => ({ index, places: findColumns(cells, columns) }))
    .filter(({ places }) => columns.required.every((field) => places.has(field)))
  // a title is one cell, which may well contain a header word
  const header =
    headers.find(({ places }) => new Set(places.values()).size > 1) ?? headers.find(({ index }) => index === 0)
  if (!header) return undefined
  return rows
    .slice(header.index + 1)
    .filter(({ cells }) => cells.some((cell) => cell.trim() !== ''))
    .map((row) => new SheetRow(row, header.places))
}

const fits = {
  equals: (header: string, word: string) => header === word,
  begins: (header: string, word: string) => header.startsWith(word),
  contains: (header: string, word: string) => header.includes(word),
}

function findColumns<Field extends string>(cells: string[], columns: SheetColumns<Field>): Map<Field, number> {
  const { words, match, ignore = [] } = columns
  const headers = cells
    .map((cell) => cell.trim().toLowerCase())
    .map((header) => (ignore.some((word) => header.includes(word)) ? '' : header))
  const fields = Object.keys(words) as Field[]
  const places = new Map<Field, number>()
  const take = (field: Field, wanted: readonly string[], how: keyof typeof fits) => {
    const place = headers.findIndex((header) => wanted.some((word) => fits[how](header, word)))
    if (place < 0 || places.has(field)) return
    places.set(field, place)
    if (match === 'best') headers[place] = ''
  }
  if (match !== 'best') {
    for (const field of fields) take(field, words[field], match)
    return places
  }
  const mostWords = Math.max(...fields.map((field) => words[field].length))
  for (const how of ['equals', 'contains'] as const) {
    for (let rank = 0; rank < mostWords; rank++) {
      for (const field of fields) take(field, words[field].slice(rank, rank + 1), how)
    }
  }
  return places
}

import { dayStart } from '#core/formats/dates.ts'
import { sameName } from '#core/formats/texts.ts'
import { columnName } from '../workbook/writeWorksheetXml.ts'
import { cellNumber, unitName } from './cellNumber.ts'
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

interface Header<Field extends string> {
  /** where the header stands among the rows */
  index: number
  cells: readonly string[]
  places: Map<Field, number>
}

/** A row under the header. A missing column reads as an empty cell. */
export class SheetRow<Field extends string> {
  readonly line: number
  readonly #cells: string[]
  readonly #header: Header<Field>

  constructor({ line, cells }: FileRow, header: Header<Field>) {
    this.line = line
    this.#cells = cells
    this.#header = header
  }

  text(field: Field): string {
    return this.#cells[this.#header.places.get(field) ?? -1]?.trim() ?? ''
  }

  /** Empty where a spreadsheet program has cut off its digits, as in "8.96E+12"; `quoteCutBarcode` then names it. */
  barcode(field: Field): string {
    const text = this.text(field).replace(/\.0$/, '')
    return /^[\d.]+e\+\d+$/i.test(text) ? '' : text
  }

  quoteCutBarcode(field: Field): string {
    return this.text(field) && !this.barcode(field) ? `${this.quote([field])} adhoora hai, khaali rahe ga` : ''
  }

  /**
   * Undefined for an empty cell and for one that is no number. A currency may stand with it, and this unit:
   * "5 dozen" are not 5 pieces.
   */
  number(field: Field, unit?: string): number | undefined {
    const { number, unit: written } = cellNumber(this.text(field))
    return written === '' || sameName(written, unitName(unit || 'Pcs')) ? number : undefined
  }

  /** A price or a count, which is never below 0. */
  amount(field: Field, unit?: string): number | undefined {
    const number = this.number(field, unit)
    return number !== undefined && number >= 0 ? number : undefined
  }

  /** The unit that stands behind a number: "50 kg". */
  unitIn(field: Field): string {
    const { number, unit } = cellNumber(this.text(field))
    return number === undefined ? '' : unit
  }

  /** These cells as the user knows them, to name what was not read: `Cost "abc", Qty "many"`. */
  quote(fields: readonly Field[]): string {
    const header = (field: Field) => this.#header.cells[this.#header.places.get(field)!].trim()
    return fields.map((field) => `${header(field)} "${this.text(field)}"`).join(', ')
  }

  /** Names the cells whose text is no `amount`; empty when there is none. */
  quoteUnread(fields: readonly Field[], unit?: string): string {
    return this.quote(fields.filter((field) => this.text(field) && this.amount(field, unit) === undefined))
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

/** The line under a list that adds it up, which is no product. There is an oil called "Total 20W50". */
const totals =
  /^((grand|sub|net)[\s-]*)?(total|kul|jumla|mizan|ٹوٹل|کل|میزان)(\s+(items?|products?|qty|quantity|stock|amount|value|maal|raqam|tadaad|rs))*\s*([:=].*)?$/i

const isTotal = ({ cells }: FileRow) => totals.test(cells.find((cell) => cell.trim() !== '')?.trim() ?? '')

/** The rows under the header that hold any text, without totals; undefined when no header has the required columns. */
export function sheetRows<Field extends string>(
  rows: readonly FileRow[],
  columns: SheetColumns<Field>,
): SheetRow<Field>[] | undefined {
  const header = findHeader(rows, columns)
  return header && rowsUnder(rows, header).flatMap((row) => (isTotal(row) ? [] : new SheetRow(row, header)))
}

/** What `sheetRows` leaves out: columns that serve no field, by their headers, and rows of totals. */
export function unreadParts<Field extends string>(rows: readonly FileRow[], columns: SheetColumns<Field>): string[] {
  const header = findHeader(rows, columns)
  if (!header) return []
  const under = rowsUnder(rows, header)
  const read = new Set(header.places.values())
  const filled = new Set(under.flatMap(({ cells }) => cells.flatMap((cell, place) => (cell.trim() ? place : []))))
  const unread = [...filled].filter((place) => !read.has(place)).sort((a, b) => a - b)
  return [
    ...unread.map((place) => header.cells[place]?.trim() || `column ${columnName(place)}`),
    ...under.filter(isTotal).map(({ line }) => `row ${line} (total)`),
  ]
}

const rowsUnder = (rows: readonly FileRow[], { index }: { index: number }) =>
  rows.slice(index + 1).filter(({ cells }) => cells.some((cell) => cell.trim() !== ''))

function findHeader<Field extends string>(
  rows: readonly FileRow[],
  columns: SheetColumns<Field>,
): Header<Field> | undefined {
  const headers = rows
    .slice(0, rowsSearchedForHeader)
    .map(({ cells }, index) => ({ index, cells, places: findColumns(cells, columns) }))
    .filter(({ places }) => columns.required.every((field) => places.has(field)))
  // a title is one cell, which may well contain a header word
  return headers.find(({ places }) => new Set(places.values()).size > 1) ?? headers.find(({ index }) => index === 0)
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

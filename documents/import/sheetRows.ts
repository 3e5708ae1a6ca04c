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
   * `equals`, `begins`: each field takes the leftmost header that fits, even one that another field has.
   * `best`: a header serves one field; equal headers go first, then those that contain a word, earlier words first.
   */
  match: 'equals' | 'begins' | 'best'
  /** A header that contains one of these is never used. A blank at an end means that a word begins or ends there. */
  ignore?: readonly string[]
  /** The fields whose column the user sees and may change, by their labels: a wrong rate is sold at for weeks. */
  shown?: Partial<Record<NoInfer<Field>, string>>
}

/** The columns that the user has chosen himself, by their place in a row; -1: none. */
export type ChosenColumns<Field extends string> = Partial<Record<Field, number>>

interface Header<Field extends string> {
  /** where the header stands among the rows */
  index: number
  cells: readonly string[]
  places: Map<Field, number>
  /** the fields for which two headers fit alike: the user says which is meant */
  open: Set<Field>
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
  chosen?: ChosenColumns<Field>,
): SheetRow<Field>[] | undefined {
  const header = findHeader(rows, columns, chosen)
  return header && rowsUnder(rows, header).flatMap((row) => (isTotal(row) ? [] : new SheetRow(row, header)))
}

/** What `sheetRows` leaves out: columns that serve no field, by their headers, and rows of totals. */
export function unreadParts<Field extends string>(
  rows: readonly FileRow[],
  columns: SheetColumns<Field>,
  chosen?: ChosenColumns<Field>,
): string[] {
  const header = findHeader(rows, columns, chosen)
  if (!header) return []
  const read = new Set(header.places.values())
  return [
    ...filledColumns(rows, header).flatMap(({ place, name }) => (read.has(place) ? [] : name)),
    ...rowsUnder(rows, header)
      .filter(isTotal)
      .map(({ line }) => `row ${line} (total)`),
  ]
}

/** The columns that hold anything, with their first cell as an example. */
function filledColumns(rows: readonly FileRow[], header: { index: number; cells: readonly string[] }) {
  const examples = new Map<number, string>()
  for (const { cells } of rowsUnder(rows, header))
    for (const [place, cell] of cells.entries())
      if (cell.trim() && !examples.has(place)) examples.set(place, cell.trim())
  return [...examples]
    .sort(([a], [b]) => a - b)
    .map(([place, example]) => ({
      place,
      name: header.cells[place]?.trim() || `column ${columnName(place)}`,
      example,
    }))
}

/** From which column each shown field is read, or that two could be meant, and all that it could be read from. */
export function shownColumns<Field extends string>(
  rows: readonly FileRow[],
  columns: SheetColumns<Field>,
  chosen?: ChosenColumns<Field>,
) {
  const header = findHeader(rows, columns, chosen)
  const shown = Object.entries(columns.shown ?? {}) as [Field, string][]
  return {
    fields: shown.map(([field, label]) => ({
      field,
      label,
      place: header?.places.get(field),
      isOpen: header?.open.has(field) ?? false,
    })),
    columns: header ? filledColumns(rows, header) : [],
  }
}

const rowsUnder = (rows: readonly FileRow[], { index }: { index: number }) =>
  rows.slice(index + 1).filter(({ cells }) => cells.some((cell) => cell.trim() !== ''))

function findHeader<Field extends string>(
  rows: readonly FileRow[],
  columns: SheetColumns<Field>,
  chosen: ChosenColumns<Field> = {},
): Header<Field> | undefined {
  const headers = rows
    .slice(0, rowsSearchedForHeader)
    .map(({ cells }, index) => ({ index, cells, ...findColumns(cells, columns) }))
    .filter(({ places }) => columns.required.every((field) => places.has(field)))
  // a title is one cell, which may well contain a header word
  const header =
    headers.find(({ places }) => new Set(places.values()).size > 1) ?? headers.find(({ index }) => index === 0)
  for (const [field, place] of Object.entries(chosen) as [Field, number][]) {
    header?.open.delete(field)
    if (place < 0) header?.places.delete(field)
    else header?.places.set(field, place)
  }
  return header
}

const fits = {
  equals: (header: string, word: string) => header === word,
  begins: (header: string, word: string) => header.startsWith(word),
  // "s rate" is not in "goods rate", nor "tp" in "output"
  contains: (header: string, word: string) =>
    /^..?( |$)/.test(word) ? ` ${header} `.includes(` ${word} `) : header.includes(word),
}

/** "P.Rate", "P-RATE" and "PRate" are one heading, and so are "T.P." and "TP". */
const plainHeading = (text: string): string =>
  text
    .trim()
    .replace(/([a-z]|^[A-Z])(?=[A-Z][a-z])/g, '$1 ')
    .toLowerCase()
    .replace(/[\s._/-]+/g, ' ')
    .replace(/\b(\w) (?=\w\b)/g, '$1')
    .trim()

/** Between what there was and what there is, a stock report has what came in and went out: pieces, not rates. */
function withoutMoves(headers: readonly string[]): string[] {
  const isStockReport = ['opening', 'closing'].every((word) => headers.some((header) => header.includes(word)))
  const moves = /^(total )?(purchased?|sales?|sold|in|out|received|issued?)( qty| return)?$/
  return headers.map((header) => (isStockReport && (moves.test(header) || header.includes('opening')) ? '' : header))
}

function findColumns<Field extends string>(
  cells: string[],
  columns: SheetColumns<Field>,
): Pick<Header<Field>, 'places' | 'open'> {
  const { words, match, ignore = [], shown = {} } = columns
  const fields = Object.keys(words) as Field[]
  const places = new Map<Field, number>()
  const open = new Set<Field>()
  const usable = (headers: string[]) =>
    headers.map((header) => (ignore.some((word) => ` ${header} `.includes(word)) ? '' : header))
  if (match !== 'best') {
    const headers = usable(cells.map((cell) => cell.trim().toLowerCase()))
    for (const field of fields) {
      const place = headers.findIndex((header) => words[field].some((word) => fits[match](header, word)))
      if (place >= 0) places.set(field, place)
    }
    return { places, open }
  }
  const headers = usable(withoutMoves(cells.map(plainHeading)))
  const found = new Map<Field, [how: keyof typeof fits, word: string]>()
  const mostWords = Math.max(...fields.map((field) => words[field].length))
  for (const how of ['equals', 'contains'] as const) {
    for (let rank = 0; rank < mostWords; rank++) {
      for (const field of fields) {
        const word = words[field][rank] && plainHeading(words[field][rank])
        const place = word && !places.has(field) ? headers.findIndex((header) => fits[how](header, word)) : -1
        if (place < 0) continue
        places.set(field, place)
        headers[place] = ''
        if (field in shown) found.set(field, [how, word])
      }
    }
  }
  for (const [field, [how, word]] of found)
    if (headers.some((header) => fits[how](header, word))) {
      places.delete(field)
      open.add(field)
    }
  return { places, open }
}

import { dayStart, monthNames } from '#core/formats/dates.ts'
import { roundMoney, roundTo3Decimals } from '#core/formats/rounding.ts'
import { sameName } from '#core/formats/texts.ts'
import { columnName } from '../workbook/writeWorksheetXml.ts'
import { cellNumber, unitName } from './cellNumber.ts'
import type { FileRow } from './parseCsvRows.ts'

/**
 * How the columns of a file are found by their headers. Each serves one field: equal headers go first, then those that contain a
 * word, earlier words first.
 */
export interface SheetColumns<Field extends string> {
  /** the header words of each field, in lower case */
  words: Record<Field, readonly string[]>
  /** without these columns the file is of no use */
  required: readonly NoInfer<Field>[]
  /** The fields that say what goods are counted in. "Price/Unit" is none of them, but a price, and "Box Stock" a stock. */
  units?: readonly NoInfer<Field>[]
  /** A header that contains one of these is never used. A blank at an end means that a word begins or ends there. */
  ignore?: readonly string[]
  /**
   * The fields whose column the user sees and may change, by their labels: a wrong rate is sold at for weeks. Where two could be
   * meant he has to choose, but for a required one, which is seen at once.
   */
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
  isMonthFirst?: boolean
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

  /** Nothing but a name stands there, as that of a company over its goods. */
  get isBare(): boolean {
    return this.#cells.filter((cell) => cell.trim()).length === 1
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

  /** A price or a count, which is never below 0. One of more than three decimals is a formula's, and is rounded to the paisa. */
  amount(field: Field, unit?: string): number | undefined {
    const number = this.number(field, unit)
    if (number === undefined || number < 0) return undefined
    return roundTo3Decimals(number) === number ? number : roundMoney(number)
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

  /**
   * A date cell, or a date as people write it, as `yyyy-MM-dd`; else undefined. "Aug-2028" and "08/28" last until the end of the
   * month.
   */
  day(field: Field): string | undefined {
    const text = this.text(field)
    const serial = Number(text)
    // A workbook stores a date as the days since 30 December 1899. But 62027 is a month.
    if (serial > 20_000 && serial < 80_000 && !/^0?\d20\d\d$/.test(text)) {
      return new Date(Date.UTC(1899, 11, 30 + Math.trunc(serial))).toISOString().slice(0, 10)
    }
    const [date] = text.replace(/[-/., ]*([a-z]{3,})[-/., ]*/i, monthInFigures).split(/[ T]/)
    const parts = date.match(/^\/?(\d+)[-/.](\d+)(?:[-/.](\d+))?$/)?.slice(1) ?? []
    const [first, second, third] = parts
    if (first?.length === 4) return dayText(first, second, third)
    if (!third) return dayText(second, first)
    return this.#header.isMonthFirst ? dayText(third, first, second) : dayText(third, second, first)
  }
}

const monthInFigures = (written: string, name: string) => {
  const month = monthNames.findIndex((known) => known.toLowerCase().startsWith(name.slice(0, 3).toLowerCase()))
  return month < 0 ? written : `/${month + 1}/`
}

/** The last day of the month where none is written. No goods of a shop are from before 2020. */
function dayText(year = '', month = '', day = ''): string | undefined {
  const fullYear = /^[2-9]\d$/.test(year) ? `20${year}` : year
  const lastDay = new Date(Date.UTC(Number(fullYear), Number(month), 0)).getUTCDate()
  const key = [fullYear, month, day || String(lastDay)].map((part) => part.padStart(2, '0')).join('-')
  return dayStart(key) > 0 ? key : undefined
}

/** Title lines may stand above the header, as in this program's own exports. */
const rowsSearchedForHeader = 10

/** The line under a list or a page that adds it up, which is no product. There is an oil called "Total 20W50". */
const totals =
  /^(carried|brought) forward|^((grand|sub|net|page|group|category|company)[\s-]*)?(total|kul|jumla|mizan|ٹوٹل|کل|میزان)(\s+(items?|products?|qty|quantity|stock|amount|value|maal|raqam|tadaad|rs))*\s*([:=].*)?$/i

const isTotal = ({ cells }: FileRow) => totals.test(cells.find((cell) => cell.trim())?.trim() ?? '')

/** The rows under the header that hold any text, without totals; undefined when no header has the required columns. */
export function sheetRows<Field extends string>(
  rows: readonly FileRow[],
  columns: SheetColumns<Field>,
  chosen?: ChosenColumns<Field>,
): SheetRow<Field>[] | undefined {
  const header = findHeader(rows, columns, chosen)
  if (!header) return undefined
  const list = rowsUnder(rows, header).filter((row) => !isTotal(row))
  header.isMonthFirst = hasMonthFirst(list)
  return list.map((row) => new SheetRow(row, header))
}

/** Some spreadsheet programs write 5/31/2028 for the last of May, and then 5/1/2028 for the first. */
function hasMonthFirst(rows: readonly FileRow[]): boolean {
  const has = (pattern: RegExp) => rows.some(({ cells }) => cells.some((cell) => pattern.test(cell.trim())))
  return has(/^\d\d?\/(1[3-9]|[23]\d)\/\d\d/) && !has(/^(1[3-9]|[23]\d)\/\d\d?\/\d\d/)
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
  const added = rowsUnder(rows, header).filter(isTotal)
  return [
    ...filledColumns(rows, header).flatMap(({ place, name, example }) =>
      read.has(place) || example === '0' ? [] : name,
    ),
    ...(added.length > 0 ? [`total (row ${added.map(({ line }) => line).join(', ')})`] : []),
  ]
}

/** The columns that hold anything, with their first figure or text as an example; "0" where there is no other. */
function filledColumns(rows: readonly FileRow[], header: Pick<Header<never>, 'index' | 'cells'>) {
  const examples = new Map<number, string>()
  for (const { cells } of rowsUnder(rows, header))
    for (const [place, cell] of cells.entries())
      if (cell.trim() && (examples.get(place) ?? '0') === '0') examples.set(place, cell.trim())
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

const rowsUnder = (rows: readonly FileRow[], { index }: Pick<Header<never>, 'index'>): FileRow[] =>
  rows.slice(index + 1).filter(({ cells }) => cells.some((cell) => cell.trim()))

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
    // nobody sees that a unit is read from the same column
    for (const unit of columns.units ?? []) if (header?.places.get(unit) === place) header.places.delete(unit)
    if (place < 0) header?.places.delete(field)
    else header?.places.set(field, place)
  }
  return header
}

/** The last word says what a column holds: "Item Code" is a code and "Item Rate" a rate. */
const partOfGoods = /^(item|product|medicine) (code|no|id|#|type|group|category|brand|size|unit|rate|price|qty)$/

const fits = {
  equals: (header: string, word: string) => header === word,
  // "s rate" is not in "goods rate", nor "tp" in "output" or "rom" in "from"; but "exp" is in "expiry"
  contains(header: string, word: string) {
    if (partOfGoods.exec(header)?.[1] === word) return false
    const { length } = word.split(' ', 1)[0]
    return ` ${header} `.includes(length < 3 ? ` ${word} ` : length < 4 ? ` ${word}` : word)
  },
}

/**
 * "P.Rate", "P-RATE" and "PRate" are one heading, and so are "T.P." and "TP", "Bar Code" and "Barcode", "Whole Sale" and "W/S",
 * which is no sale rate.
 */
const plainHeading = (text: string): string =>
  text
    .trim()
    .replace(/([a-z]|^[A-Z])(?=[A-Z][a-z])/g, '$1 ')
    .toLowerCase()
    .replace(/[\s._/-]+/g, ' ')
    .replace(/\b(\w) (?=\w\b)/g, '$1')
    .replace('barcode', 'bar code')
    .replace(/\bw(hole)? ?sale(r\b)? ?/, 'ws ')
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
  const { words, required, units = [], ignore = [], shown = {} } = columns
  const fields = Object.keys(words) as Field[]
  const places = new Map<Field, number>()
  const open = new Set<Field>()
  const headers = withoutMoves(cells.map(plainHeading)).map((header) =>
    ignore.some((word) => ` ${header} `.includes(word)) ? '' : header,
  )
  const figures = fields.filter((field) => field in shown && !required.includes(field))
  const figureWords = units.length > 0 ? figures.flatMap((field) => words[field].map(plainHeading)) : []
  const isFigure = (header: string) => figureWords.some((word) => fits.contains(header, word))
  const found = new Map<Field, [how: keyof typeof fits, word: string]>()
  const mostWords = Math.max(...fields.map((field) => words[field].length))
  for (const how of ['equals', 'contains'] as const) {
    for (let rank = 0; rank < mostWords; rank++) {
      for (const field of fields) {
        const word = words[field][rank] && plainHeading(words[field][rank])
        if (!word || places.has(field)) continue
        const isUnit = units.includes(field)
        const place = headers.findIndex((header) => fits[how](header, word) && !(isUnit && isFigure(header)))
        if (place < 0) continue
        places.set(field, place)
        headers[place] = ''
        if (figures.includes(field)) found.set(field, [how, word])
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

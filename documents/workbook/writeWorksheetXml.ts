import { monthNames } from '#core/formats/dates.ts'
import { escapeXml } from '../xml.ts'

export interface WorksheetSpec {
  name: string
  header: readonly string[]
  rows: readonly (readonly string[])[]
  /** lines above the header: the shop, the period, counts */
  titleLines?: readonly (readonly string[])[]
}

/** the workbook's cell formats by their place in its styles */
const styles = { plain: 0, header: 1, title: 2, number: 3, dates: 4 }

const days = ['dd\\/mm\\/yyyy', 'dd\\-mm\\-yyyy', 'd\\ mmm\\ yyyy']

/** A day, alone or with its time, as each kind of shop writes it: the formats of date cells that look the same. */
export const dateFormats = [...days, ...days.map((day) => `${day}\\,\\ hh:mm\\ AM/PM`)]

/**
 * Plain decimals. A leading zero or more digits than a spreadsheet shows make a phone number or a barcode, which stays
 * a text as it is.
 */
const number = /^-?(0|[1-9]\d{0,10})(\.\d+)?$/

const date = /^(\d\d?)([/ -])(\d\d|[A-Z][a-z]{2})\2(\d{4})(?:, (\d\d):(\d\d) ([AP])M)?$/

/** more letters in a cell make the file unreadable */
const longestText = 32_767

const rowsLookedAt = 500

/** what lists say where there is no date */
const none = '—'

/** The XML of one sheet; title lines and header stay in view while the rest scrolls. */
export function writeWorksheetXml({ header, rows, titleLines = [] }: WorksheetSpec): string {
  const headerRow = titleLines.length === 0 ? 1 : titleLines.length + 2
  const widths = columnWidths({ header, rows, titleLines })
  const xml = [
    '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>',
    '<worksheet xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main" ',
    'xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships">',
  ]
  if (header.length > 0) {
    xml.push(
      `<sheetViews><sheetView workbookViewId="0"><pane ySplit="${headerRow}" topLeftCell="A${headerRow + 1}" `,
      'activePane="bottomLeft" state="frozen"/></sheetView></sheetViews>',
    )
  }
  xml.push('<cols>')
  widths.forEach((width, column) => {
    xml.push(`<col min="${column + 1}" max="${column + 1}" width="${width}" customWidth="1"/>`)
  })
  xml.push('</cols><sheetData>')
  titleLines.forEach((line, place) => {
    xml.push(writeWorksheetRow(line, place + 1, place === 0 ? styles.title : styles.plain))
  })
  let next = titleLines.length === 0 ? 1 : headerRow
  if (header.length > 0) xml.push(writeWorksheetRow(header, next++, styles.header))
  const isDates = widths.map((_, column) => holdsDates(rows, column))
  for (const row of rows) xml.push(writeWorksheetRow(row, next++, styles.plain, isDates))
  xml.push('</sheetData></worksheet>')
  return xml.join('')
}

/** Somebody may have typed a date among other notes: that stays a text. */
function holdsDates(rows: WorksheetSpec['rows'], column: number): boolean {
  const texts = rows.slice(0, rowsLookedAt).flatMap((row) => (row[column] === none ? [] : row[column] || []))
  return texts.filter((text) => date.test(text)).length > texts.length / 2
}

/** A row of the list has numbers, and dates in the columns that are of dates. All else is text. */
function writeWorksheetRow(cells: readonly string[], row: number, style: number, isDates?: readonly boolean[]): string {
  let xml = `<row r="${row}">`
  cells.forEach((text, column) => {
    if (text === '') return
    const reference = `r="${columnName(column)}${row}"`
    const day = isDates?.[column] ? dateCell(text) : undefined
    if (day) {
      xml += `<c ${reference} s="${day.style}"><v>${day.value}</v></c>`
    } else if (isDates && number.test(text)) {
      xml += `<c ${reference} s="${style || styles.number}"><v>${text}</v></c>`
    } else {
      const look = style > 0 ? ` s="${style}"` : ''
      xml += `<c ${reference} t="inlineStr"${look}><is><t xml:space="preserve">${cellText(text)}</t></is></c>`
    }
  })
  return `${xml}</row>`
}

/** A workbook counts the days since 30 December 1899. */
function dateCell(text: string): { value: number; style: number } | undefined {
  const [, day, mark, month, year, hour, minute, half] = date.exec(text) ?? []
  if (!day) return undefined
  const named = monthNames.findIndex((name) => name.startsWith(month))
  const at = new Date(Date.UTC(Number(year), named < 0 ? Number(month) - 1 : named, Number(day)))
  if (at.getUTCDate() !== Number(day)) return undefined
  const minutes = hour ? ((Number(hour) % 12) + (half === 'P' ? 12 : 0)) * 60 + Number(minute) : 0
  const place = '/- '.indexOf(mark) + (hour ? days.length : 0)
  return { value: at.getTime() / 86_400_000 + 25_569 + minutes / 1_440, style: styles.dates + place }
}

const names: string[] = []

/** A to Z, then AA, AB and so on. */
export function columnName(column: number): string {
  names[column] ??=
    (column < 26 ? '' : columnName(Math.floor(column / 26) - 1)) + String.fromCharCode(65 + (column % 26))
  return names[column]
}

function cellText(text: string): string {
  // nearly all texts have nothing to escape
  if (/^[\p{L}\p{N} .,:;()/+•-]*$/u.test(text) && text.length <= longestText) return text
  return (
    escapeXml(text.slice(0, longestText))
      // the format writes a character by its code like this, so text that looks the same must be escaped
      .replace(/_(?=x[\da-f]{4}_)/gi, '_x005F_')
  )
}

/** As wide as the longest text of the header and the first rows, within reason. */
function columnWidths({ header, rows, titleLines }: Required<Omit<WorksheetSpec, 'name'>>): number[] {
  const count = [header, ...rows, ...titleLines].reduce((most, row) => Math.max(most, row.length), 1)
  const widths = Array<number>(count).fill(8)
  for (const row of [header, ...rows.slice(0, 500)])
    row.forEach((text, column) => {
      widths[column] = Math.min(60, Math.max(widths[column], text.length + 2))
    })
  return widths
}

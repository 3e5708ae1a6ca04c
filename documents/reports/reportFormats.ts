import { dotted } from '#core/formats/texts.ts'
import {
  cellText,
  cellValue,
  isRightAligned,
  type Report,
  type ReportRow,
  type ReportSection,
  withoutCurrency,
} from '#kit/data/report.ts'
import type { PdfTable } from '../pdf/drawTable.ts'
import { centredLines, pairLines, slipLines, wrapLines } from '../print/slipText.ts'
import type { WorksheetSpec } from '../workbook/writeWorksheetXml.ts'

const texts = (section: ReportSection, row: ReportRow) =>
  section.headers.map((_, column) => cellText(section, row, column))

/** The rows and then the total row, with plain numbers that a spreadsheet can add up. */
function plainRows(section: ReportSection): string[][] {
  const { headers, rows, total } = section
  return (total ? [...rows, total] : rows).map((row) =>
    headers.map((_, column) => String(cellValue(section, row, column))),
  )
}

export function pdfTable(section: ReportSection): PdfTable {
  const { title, headers, rows, total } = section
  return {
    title,
    columns: headers.map((label, column) => ({ label, align: isRightAligned(section, column) ? 'right' : 'left' })),
    rows: rows.length > 0 ? rows.map((row) => texts(section, row)) : [['Kuch nahi']],
    totals: total && texts(section, total),
  }
}

/** One sheet per table; the first one begins with the shop, the subtitle and the summary. */
export function reportSheets({ title, subtitle, sections, summary = [] }: Report, shopName: string): WorksheetSpec[] {
  const head = [
    [`${shopName} - ${title}`],
    ...(subtitle ? [[subtitle]] : []),
    ...summary.map(([label, value]) => [label, withoutCurrency(value)]),
  ]
  return (sections.length > 0 ? sections : [{ headers: [], rows: [] }]).map((section: ReportSection, index) => ({
    name: section.title || title,
    header: section.headers,
    rows: plainRows(section),
    titleLines: index === 0 ? head : [[section.title || title]],
  }))
}

/** The report's first table as separated text, after the mark by which spreadsheet programs know UTF-8. */
export const reportCsv = ({ sections: [section] }: Report): string =>
  `\ufeff${[section.headers, ...plainRows(section)].map((row) => `${row.map(csvText).join(',')}\n`).join('')}`

/** A spreadsheet cuts the digits of an IMEI or of "0300…", and takes "4/64" for a date, unless a formula says that it is text. */
export const csvText = (text: string): string =>
  /^(\+?\d{12,}|[+0]\d+|\d+\/\d+)$/.test(text) ? `"=""${text}"""` : csvCell(text)

/** A name that a spreadsheet would run as a formula gets an apostrophe. Numbers and "+92 300…" stay as they are. */
export const csvCell = (text: string): string =>
  `"${/^\s*(?:[=@]|[+-].*[(|!])/s.test(text) ? "'" : ''}${text.replaceAll('"', '""')}"`

/** A chat message: the summary and the first rows of each table. Asterisks make a text bold there. */
export function reportText(
  { title, subtitle, sections, summary = [] }: Report,
  shopName: string,
  mostRows = 20,
): string {
  const head = [`*${shopName} - ${title}*`, subtitle, ...summary.map(([label, value]) => `${label}: *${value}*`)]
  const tables = sections.map((section) => {
    const { headers, rows, total } = section
    const line = (row: ReportRow) => dotted(...texts(section, row))
    return [
      section.title && `*${section.title}*`,
      rows.length > 0 ? `_${line(headers)}_` : 'Kuch nahi',
      ...rows.slice(0, mostRows).map(line),
      rows.length > mostRows && `… aur ${rows.length - mostRows}`,
      rows.length > 0 && total && `*${line(total)}*`,
    ]
  })
  return [head, ...tables].map((lines) => lines.filter(Boolean).join('\n')).join('\n\n')
}

/**
 * For a slip printer: each row as a paragraph, its texts first and then every number beside its heading. What only counts
 * the rows, under "#", begins the texts.
 */
export function reportSlip({ title, subtitle = '', sections, summary = [] }: Report, shopName: string, width: number) {
  const rule = '-'.repeat(width)
  const tables = sections.flatMap((section) => {
    const { headers, rows, total } = section
    const numbers = headers.flatMap((label, column) =>
      label !== '#' && isRightAligned(section, column) ? [column] : [],
    )
    const lines = (row: ReportRow) => {
      const cells = texts(section, row)
      const name = dotted(...cells.filter((_, column) => !numbers.includes(column)))
      if (numbers.length === 1) return pairLines(name, cells[numbers[0]], width)
      const filled = numbers.filter((column) => cells[column])
      return [
        ...wrapLines(name, width),
        ...filled.flatMap((column) => pairLines(`  ${headers[column]}`, cells[column], width)),
      ]
    }
    // with one number in a row no heading is printed beside it, and the first column's says what the table is about
    const title = section.title || (sections.length > 1 && numbers.length === 1 ? headers[0] : '')
    return [
      ...centredLines(title, width),
      ...(rows.length > 0
        ? rows.flatMap((row, at) => [...(at > 0 && numbers.length > 1 ? [''] : []), ...lines(row)])
        : ['Kuch nahi']),
      ...(rows.length > 0 && total ? [rule, ...lines(total)] : []),
      rule,
    ]
  })
  const head = [shopName, title, subtitle].flatMap((text) => centredLines(text, width))
  const figures = summary.flatMap(([label, value]) => pairLines(label, value, width))
  return slipLines([...head, rule, ...figures, ...(figures.length > 0 ? [rule] : []), ...tables], width)
}

import { strFromU8, unzipSync } from 'fflate'

/** The widest sheet a spreadsheet program makes. A damaged cell name beyond it must not ask for millions of cells. */
const mostColumns = 16_384
const firstSheet = 'xl/worksheets/sheet1.xml'
const anySheet = /^xl\/worksheets\/[^/]+\.xml$/

/**
 * The rows of a workbook's first sheet, each a list of texts; rows without any text are left out. Numbers and dates
 * are the raw text of their cells. Throws for a file that is no workbook.
 */
export function readXlsxRows(file: Uint8Array): string[][] {
  const parts = unzipSync(file, { filter: ({ name }) => name === 'xl/sharedStrings.xml' || anySheet.test(name) })
  const sheet =
    parts[firstSheet] ??
    parts[
      Object.keys(parts)
        .filter((name) => anySheet.test(name))
        .sort()[0]
    ]
  if (!sheet) return []
  const strings = parts['xl/sharedStrings.xml']
  const shared = strings ? elements(parse(strings), 'si').map(textRuns) : []
  return elements(parse(sheet), 'row')
    .map((row) => readRow(row, shared))
    .filter((row) => row.some((text) => text !== ''))
}

function readRow(row: Element, shared: string[]): string[] {
  const cells = new Map<number, string>()
  for (const cell of elements(row, 'c')) {
    const letters = cell.getAttribute('r')?.match(/^([A-Z]+)\d+$/)?.[1]
    const column = letters ? columnIndex(letters) : cells.size
    if (column < mostColumns) cells.set(column, cellText(cell, shared))
  }
  return Array.from({ length: Math.max(-1, ...cells.keys()) + 1 }, (_, column) => cells.get(column) ?? '')
}

function cellText(cell: Element, shared: string[]): string {
  const type = cell.getAttribute('t')
  if (type === 'inlineStr') return textRuns(cell)
  const value = elements(cell, 'v')[0]?.textContent ?? ''
  if (type !== 's') return plain(value)
  return /^\s*\d+\s*$/.test(value) ? (shared[Number(value)] ?? '') : ''
}

/** "A" is 0, "Z" 25, "AA" 26. */
function columnIndex(letters: string): number {
  return [...letters].reduce((index, letter) => index * 26 + letter.charCodeAt(0) - 64, 0) - 1
}

/** A text may lie in several runs of different looks. */
const textRuns = (of: Element) =>
  plain(
    elements(of, 't')
      .map((run) => run.textContent)
      .join(''),
  )

/** Characters that XML cannot hold are written as their number. */
const plain = (text: string) =>
  text.replace(/_x([0-9A-F]{4})_/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)))

const elements = (of: Document | Element, name: string) => [...of.getElementsByTagNameNS('*', name)]

function parse(part: Uint8Array): Document {
  const xml = new DOMParser().parseFromString(strFromU8(part), 'application/xml')
  if (xml.getElementsByTagName('parsererror').length > 0) throw new Error('The workbook is damaged')
  return xml
}

import { strFromU8, unzipSync } from 'fflate'
import type { FileRow } from './parseCsvRows.ts'

/** The widest sheet a spreadsheet program makes. A damaged cell name beyond it must not ask for millions of cells. */
const mostColumns = 16_384
/** Unpacked bytes. A small file can claim to hold more than the computer has memory for. */
const largestPart = 200_000_000
const firstSheet = 'xl/worksheets/sheet1.xml'
const anySheet = /^xl\/worksheets\/[^/]+\.xml$/
const sharedTexts = 'xl/sharedStrings.xml'

/**
 * The rows of a workbook's first sheet; rows without any text are left out. Numbers and dates are the raw text of
 * their cells. Throws for a file that is no workbook. Uses no DOM, so that it can run in a worker.
 */
export function readXlsxRows(file: Uint8Array): FileRow[] {
  const parts = unzipSync(file, {
    filter: ({ name, originalSize }) => {
      const isWanted = name === sharedTexts || anySheet.test(name)
      if (isWanted && originalSize > largestPart) throw new Error('The workbook is too large')
      return isWanted
    },
  })
  const sheets = Object.keys(parts).filter((name) => anySheet.test(name))
  const sheet = parts[firstSheet] ?? parts[sheets.sort()[0]]
  if (!sheet) throw new Error('The file holds no sheet')
  const shared = elements(parts[sharedTexts] ? strFromU8(parts[sharedTexts]) : '', 'si').map((si) => textRuns(si.body))
  const [data] = elements(strFromU8(sheet), 'sheetData')
  if (!data) throw new Error('The workbook is damaged')
  return elements(data.body, 'row')
    .map((row, index) => ({
      line: Number(row.tag.match(/\sr=["'](\d+)/)?.[1] ?? index + 1),
      cells: cellsOf(row, shared),
    }))
    .filter(({ cells }) => cells.some((text) => text !== ''))
}

function cellsOf(row: XmlElement, shared: string[]): string[] {
  const cells: string[] = []
  for (const cell of elements(row.body, 'c')) {
    const letters = cell.tag.match(/\sr=["']([A-Z]+)\d/)?.[1]
    const column = letters ? columnIndex(letters) : cells.length
    if (column >= mostColumns) continue
    while (cells.length < column) cells.push('')
    cells[column] = cellText(cell, shared)
  }
  return cells
}

function cellText({ tag, body }: XmlElement, shared: string[]): string {
  const type = tag.match(/\st=["'](\w+)/)?.[1] ?? 'n'
  if (type === 'inlineStr') return textRuns(body)
  const value = elements(body, 'v')[0]?.body ?? ''
  if (type === 's') return /^\s*\d+\s*$/.test(value) ? (shared[Number(value)] ?? '') : ''
  // some programs store a long barcode as 8.964000123456E12
  return type === 'n' && /^[\d.]+e\+?\d+$/i.test(value) ? String(Number(value)) : plain(value)
}

/** "A" is 0, "Z" 25, "AA" 26. */
function columnIndex(letters: string): number {
  return [...letters].reduce((index, letter) => index * 26 + letter.charCodeAt(0) - 64, 0) - 1
}

/** A text may lie in several runs of different looks. */
const textRuns = (xml: string) =>
  elements(xml, 't')
    .map((run) => plain(run.body))
    .join('')

const entities: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }

/** Undoes the escapes of XML, and those of workbooks for characters that XML cannot hold. */
const plain = (text: string) =>
  text
    .replace(/&(#x[\da-f]+|#\d+|\w+);/gi, (all, name: string) =>
      name[0] === '#' ? String.fromCodePoint(Number(name.replace('#', '0'))) : (entities[name] ?? all),
    )
    .replace(/_x([0-9A-F]{4})_/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)))

interface XmlElement {
  /** the opening tag with its attributes */
  tag: string
  body: string
}

const openingTags = new Map<string, RegExp>()

/** The elements of one name, with any namespace prefix. Those that a sheet is read by never nest in themselves. */
function elements(xml: string, name: string): XmlElement[] {
  const opening = openingTags.get(name) ?? new RegExp(`<((?:\\w+:)?${name})(?=[\\s/>])[^<>]*>`, 'g')
  openingTags.set(name, opening)
  opening.lastIndex = 0
  const found: XmlElement[] = []
  for (let match = opening.exec(xml); match; match = opening.exec(xml)) {
    const [tag, fullName] = match
    const end = tag.endsWith('/>') ? opening.lastIndex : xml.indexOf(`</${fullName}>`, opening.lastIndex)
    if (end < 0) throw new Error('The workbook is damaged')
    found.push({ tag, body: xml.slice(opening.lastIndex, end) })
    opening.lastIndex = end
  }
  return found
}

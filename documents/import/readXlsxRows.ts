import { strFromU8, unzipSync } from 'fflate'
import type { FileRow } from './parseCsvRows.ts'

/** The widest sheet a spreadsheet program makes. */
const mostColumns = 16_384
/** Cells of a sheet, with the empty ones before a filled one. A small file can claim more than the computer has memory for. */
const mostCells = 5_000_000
/** Unpacked bytes of the sheet or of the texts. */
const largestPart = 200_000_000
const anySheet = /^xl\/worksheets\/[^/]+\.xml$/
const sharedTexts = 'xl/sharedStrings.xml'

export class TooManyCells extends Error {
  override message = 'is sheet mein bohat zyada khane hain. Sirf apni list ek nayi file mein save karein'
}

/**
 * The rows of a workbook's first sheet that hold any text. Numbers and dates are the raw text of their cells. Throws for a file
 * that is no workbook. Uses no DOM, so that it can run in a worker.
 */
export function readXlsxRows(file: Uint8Array): FileRow[] {
  const sheet = firstSheetIn(file)
  if (!sheet) throw new Error('The file holds no sheet')
  let left = mostCells
  const count = (cells: number) => {
    left -= cells
    if (left < 0) throw new TooManyCells()
  }
  const shared: string[] = []
  for (const { body } of elements(textIn(file, sharedTexts), 'si')) {
    count(1)
    shared.push(textRuns(body))
  }
  return [...rowsOfSheet(textIn(file, sheet), shared, count)]
}

/** The path of the first sheet that the user sees, in his order. */
function firstSheetIn(file: Uint8Array): string | undefined {
  const files: string[] = []
  unzipSync(file, {
    filter({ name }) {
      files.push(name)
      return false
    },
  })
  const attribute = (tag: string, name: string) => tag.match(new RegExp(`\\s${name}=["']([^"']*)`))?.[1] ?? ''
  const links = Array.from(elements(textIn(file, 'xl/_rels/workbook.xml.rels'), 'Relationship'), ({ tag }) => tag)
  const targets = new Map(
    links.map((tag) => [attribute(tag, 'Id'), attribute(tag, 'Target').replace(/^(\/?xl\/)?/, 'xl/')]),
  )
  const listed = Array.from(elements(textIn(file, 'xl/workbook.xml'), 'sheet'), ({ tag }) => tag)
  const seen = listed
    .filter((tag) => !/\sstate=["'].*hidden/i.test(tag))
    .map((tag) => targets.get(attribute(tag, '\\w+:id')) ?? '')
  return [...seen, ...files.filter((name) => anySheet.test(name)).sort()].find((path) => files.includes(path))
}

/** A part of the workbook; empty where it has none. */
function textIn(file: Uint8Array, part: string): string {
  const parts = unzipSync(file, {
    filter: ({ name, originalSize }) => {
      if (name === part && originalSize > largestPart) throw new TooManyCells()
      return name === part
    },
  })
  return parts[part] ? strFromU8(parts[part]) : ''
}

function* rowsOfSheet(sheet: string, shared: string[], count: (cells: number) => void): Generator<FileRow> {
  const [data] = elements(sheet, 'sheetData')
  if (!data) throw new Error('The workbook is damaged')
  let index = 0
  for (const row of elements(data.body, 'row')) {
    index++
    const cells = cellsOf(row, shared, count)
    if (cells.length > 0) yield { line: Number(row.tag.match(/\sr=["'](\d+)/)?.[1] ?? index), cells }
  }
}

/** A row's texts up to the last one. A whole row may be coloured, which gives it thousands of empty cells. */
function cellsOf(row: XmlElement, shared: string[], count: (cells: number) => void): string[] {
  const cells: string[] = []
  let column = -1
  for (const cell of elements(row.body, 'c')) {
    count(1)
    const letters = cell.tag.match(/\sr=["']([A-Z]+)\d/)?.[1]
    column = letters ? columnIndex(letters) : column + 1
    const text = cellText(cell, shared)
    if (text === '' || column >= mostColumns) continue
    count(Math.max(column - cells.length, 0))
    while (cells.length < column) cells.push('')
    cells[column] = text
  }
  return cells
}

function cellText({ tag, body }: XmlElement, shared: string[]): string {
  const type = tag.match(/\st=["'](\w+)/)?.[1] ?? 'n'
  if (type === 'inlineStr') return textRuns(body)
  const [{ body: value } = { body: '' }] = elements(body, 'v')
  if (type === 's') return /^\s*\d+\s*$/.test(value) ? (shared[Number(value)] ?? '') : ''
  // some programs store a long barcode as 8.964000123456E12
  return type === 'n' && /^[\d.]+e\+?\d+$/i.test(value) ? String(Number(value)) : plain(value)
}

/** "A" is 0, "Z" 25, "AA" 26. */
function columnIndex(letters: string): number {
  return [...letters].reduce((index, letter) => index * 26 + letter.charCodeAt(0) - 64, 0) - 1
}

/** A text may lie in several runs of different looks. */
const textRuns = (xml: string) => Array.from(elements(xml, 't'), (run) => plain(run.body)).join('')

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
function* elements(xml: string, name: string): Generator<XmlElement> {
  const opening = openingTags.get(name) ?? new RegExp(`<((?:\\w+:)?${name})(?=[\\s/>])[^<>]*>`, 'g')
  openingTags.set(name, opening)
  let from = 0
  while (true) {
    // the pattern is shared, and may have been used for another text since
    opening.lastIndex = from
    const match = opening.exec(xml)
    if (!match) return
    const [tag, fullName] = match
    const start = opening.lastIndex
    from = tag.endsWith('/>') ? start : xml.indexOf(`</${fullName}>`, start)
    if (from < 0) throw new Error('The workbook is damaged')
    yield { tag, body: xml.slice(start, from) }
  }
}

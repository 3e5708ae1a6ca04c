/** A row of a file that holds some text. */
export interface FileRow {
  /** its number as a spreadsheet program shows it, from 1 */
  line: number
  cells: string[]
}

/** Splits text that is separated by commas, semicolons or tabs. Cells stay as written; empty rows are left out. */
export function parseCsvRows(fileText: string): FileRow[] {
  const text = fileText.replace(/^\uFEFF/, '')
  const delimiter = delimiterOf(text.split(/\r\n?|\n/, rowsSearchedForDelimiter).join('\n'))
  const rows: FileRow[] = []
  let cells: string[] = []
  let cell = ''
  let line = 1
  let inQuotes = false
  const endCell = () => {
    // so digits are written that a spreadsheet must not cut: ="0300"
    cells.push(cell.replace(/^="([^"]*)"$/, '$1'))
    cell = ''
  }
  const endRow = () => {
    endCell()
    if (cells.some((written) => written !== '')) rows.push({ line, cells })
    cells = []
    line++
  }
  /** Blanks may stand behind a closing quote. */
  const isCellEnd = (at: number) => {
    let next = at
    while (text[next] === ' ') next++
    return [delimiter, '\r', '\n', undefined].includes(text[next])
  }
  // Some programs write cells as they are: "Pipe 1/2" PVC". Within a cell a quote counts only if its line closes it.
  const isInch = (at: number) => {
    const isAfterFigure = /[\d¼½¾] ?$/.test(cell)
    if (inQuotes) return isAfterFigure && !isCellEnd(at + 1)
    return isAfterFigure || (cell.trim() !== '' && !/^[^\r\n]*"/.test(text.slice(at + 1, at + 1000)))
  }
  for (let at = 0; at < text.length; at++) {
    const character = text[at]
    if (character === '"') {
      if (inQuotes && text[at + 1] === '"') cell += text[++at]
      else if (isInch(at)) cell += character
      else inQuotes = !inQuotes
    } else if (inQuotes) cell += character
    else if (character === delimiter) endCell()
    else if (character === '\n' || character === '\r') {
      if (character === '\r' && text[at + 1] === '\n') at++
      endRow()
    } else cell += character
  }
  endRow()
  return rows
}

/** A title above the list may have a comma of its own. */
const rowsSearchedForDelimiter = 10

function delimiterOf(firstLines: string): string {
  if (firstLines.includes('\t')) return '\t'
  return firstLines.split(';').length > firstLines.split(',').length ? ';' : ','
}

import type { jsPDF } from 'jspdf'
import { sumOf } from '#core/formats/sumOf.ts'
import { lineHeight, textWidth, wrapText, writeText } from './writeText.ts'

export interface PdfTable {
  title?: string
  columns: readonly { label: string; align?: 'left' | 'center' | 'right' }[]
  rows: readonly (readonly string[])[]
  /** a last row in bold */
  totals?: readonly string[]
}

/** Where on the pages tables may stand; `y` is where the next thing begins. */
export interface PageArea {
  left: number
  right: number
  top: number
  bottom: number
  y: number
}

interface RowLook {
  bold?: boolean
  background?: string
  colour?: string
  size?: number
}

const padding = 4
const textSize = 9
const border = '#cdd6e4'
const stripe = '#f7f9fc'
const bodyLook: RowLook = {}
const stripedLook: RowLook = { background: stripe }
const totalsLook: RowLook = { bold: true, background: stripe }

/** Draws a table over as many pages as it needs, its head again on each; returns where it ends. */
export function drawTable(
  pdf: jsPDF,
  table: PdfTable,
  area: PageArea,
  headColour: string,
  rowDrawn: () => void,
): number {
  const widths = columnWidths(pdf, table, area.right - area.left)
  const headLook: RowLook = { bold: true, background: headColour, colour: '#ffffff', size: 10 }
  const labels = table.columns.map(({ label }) => label)
  let top = area.y
  let y = top
  const put = (row: Row) => {
    drawRow(pdf, table, row, widths, area.left, y)
    y += row.height
  }
  const add = (cells: readonly string[], look: RowLook) => {
    const row = layOut(pdf, cells, widths, look)
    if (y + row.height > area.bottom) {
      drawColumnLines(pdf, widths, area.left, top, y)
      pdf.addPage()
      top = area.top
      y = top
      put(layOut(pdf, labels, widths, headLook))
    }
    put(row)
  }
  put(layOut(pdf, labels, widths, headLook))
  table.rows.forEach((cells, place) => {
    add(cells, place % 2 === 1 ? stripedLook : bodyLook)
    rowDrawn()
  })
  if (table.totals) add(table.totals, totalsLook)
  drawColumnLines(pdf, widths, area.left, top, y)
  return y
}

/** Each column gets what its longest text needs. When that is too much, the widest share what the others leave. */
function columnWidths(pdf: jsPDF, { columns, rows, totals = [] }: PdfTable, available: number): number[] {
  const sample = rows.slice(0, 300)
  const needed = columns.map(({ label }, column) => {
    const texts = sample.map((cells) => textWidth(pdf, cells[column] ?? '', textSize))
    const marked = [label, totals[column] ?? ''].map((text) => textWidth(pdf, text, 10, true))
    return Math.max(...texts, ...marked) + 2 * padding + 1
  })
  const sum = sumOf(needed, (width) => width)
  if (sum <= available) return needed.map((width) => width + (available - sum) / columns.length)
  let [left, most] = [available, 0]
  for (const [place, width] of needed.toSorted((a, b) => a - b).entries()) {
    most = left / (columns.length - place)
    if (width > most) break
    left -= width
  }
  return needed.map((width) => Math.min(width, most))
}

interface Row {
  /** of each cell */
  lines: string[][]
  height: number
  look: RowLook
}

function layOut(pdf: jsPDF, cells: readonly string[], widths: readonly number[], look: RowLook): Row {
  const { size = textSize, bold } = look
  const lines = widths.map((width, column) => wrapText(pdf, cells[column] ?? '', width - 2 * padding, size, bold))
  const most = Math.max(...lines.map(({ length }) => length))
  return { lines, height: most * size * lineHeight + 2 * padding, look }
}

function drawRow(
  pdf: jsPDF,
  { columns }: PdfTable,
  { lines, height, look }: Row,
  widths: readonly number[],
  x: number,
  y: number,
): void {
  const { bold, background, colour = '#24304a', size = textSize } = look
  const full = sumOf(widths, (width) => width)
  pdf.setDrawColor(border)
  pdf.setLineWidth(0.5)
  if (background) pdf.setFillColor(background)
  pdf.rect(x, y, full, height, background ? 'FD' : 'S')
  columns.forEach(({ align = 'left' }, column) => {
    const width = widths[column]
    const at = align === 'left' ? x + padding : align === 'right' ? x + width - padding : x + width / 2
    lines[column].forEach((text, place) => {
      if (text) writeText(pdf, text, at, y + padding + place * size * lineHeight, { size, bold, colour, align })
    })
    x += width
  })
}

/** The lines between the columns, in one stroke for all rows of a page. */
function drawColumnLines(pdf: jsPDF, widths: readonly number[], x: number, top: number, bottom: number): void {
  for (const width of widths.slice(0, -1)) {
    x += width
    pdf.line(x, top, x, bottom)
  }
}

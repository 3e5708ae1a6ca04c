import type { jsPDF } from 'jspdf'
import { lineHeight, textWidth, wrapText, writeText } from './writeText.ts'

export interface ReportTable {
  title?: string
  columns: readonly { label: string; align?: 'left' | 'center' | 'right' }[]
  rows: readonly (readonly string[])[]
  /** a last row in bold */
  totals?: readonly string[]
}

/** Where on the pages tables may stand; `y` is where the next thing begins. */
export interface PageRoom {
  left: number
  right: number
  top: number
  bottom: number
  y: number
}

interface RowLook {
  bold?: boolean
  ground?: string
  colour?: string
  size?: number
}

const padding = 4
const textSize = 9
const border = '#cdd6e4'
const stripe = '#f7f9fc'

/** Draws a table over as many pages as it needs, its head again on each; answers where it ends. */
export function drawTable(
  pdf: jsPDF,
  table: ReportTable,
  room: PageRoom,
  headColour: string,
  rowDrawn: () => void,
): number {
  const widths = columnWidths(pdf, table, room.right - room.left)
  let { y } = room
  const row = (cells: readonly string[], look: RowLook) => {
    y += drawRow(pdf, table, cells, widths, { x: room.left, y }, look)
  }
  const head = () =>
    row(
      table.columns.map(({ label }) => label),
      { bold: true, ground: headColour, colour: '#ffffff', size: 10 },
    )
  const turnPageFor = (cells: readonly string[]) => {
    if (y + rowHeight(pdf, cells, widths) <= room.bottom) return
    pdf.addPage()
    y = room.top
    head()
  }
  head()
  table.rows.forEach((cells, place) => {
    turnPageFor(cells)
    row(cells, { ground: place % 2 === 1 ? stripe : undefined })
    rowDrawn()
  })
  if (table.totals) {
    turnPageFor(table.totals)
    row(table.totals, { bold: true, ground: stripe })
  }
  return y
}

/** Each column gets what its longest text needs; too many long ones share the room and break their texts. */
function columnWidths(pdf: jsPDF, { columns, rows, totals = [] }: ReportTable, room: number): number[] {
  const sample = rows.slice(0, 300)
  const needed = columns.map(({ label }, column) => {
    const texts = sample.map((cells) => textWidth(pdf, cells[column] ?? '', textSize))
    const marked = [label, totals[column] ?? ''].map((text) => textWidth(pdf, text, 10, true))
    return Math.max(...texts, ...marked) + 2 * padding + 1
  })
  const fair = room / columns.length
  const sum = needed.reduce((total, width) => total + width, 0)
  if (sum <= room) return needed.map((width) => width + (room - sum) / columns.length)
  const narrow = needed.filter((width) => width <= fair).reduce((total, width) => total + width, 0)
  const wide = sum - narrow
  return needed.map((width) => (width <= fair ? width : (width * (room - narrow)) / wide))
}

const rowHeight = (pdf: jsPDF, cells: readonly string[], widths: readonly number[]): number =>
  Math.max(1, ...widths.map((width, column) => cellLines(pdf, cells[column] ?? '', width).length)) *
    textSize *
    lineHeight +
  2 * padding

const cellLines = (pdf: jsPDF, text: string, width: number, size = textSize, bold = false): string[] =>
  wrapText(pdf, text, width - 2 * padding, size, bold)

/** Answers its height. */
function drawRow(
  pdf: jsPDF,
  { columns }: ReportTable,
  cells: readonly string[],
  widths: readonly number[],
  { x, y }: { x: number; y: number },
  { bold, ground, colour = '#24304a', size = textSize }: RowLook,
): number {
  const lines = widths.map((width, column) => cellLines(pdf, cells[column] ?? '', width, size, bold))
  const height = Math.max(...lines.map(({ length }) => length)) * size * lineHeight + 2 * padding
  const full = widths.reduce((sum, width) => sum + width, 0)
  pdf.setDrawColor(border)
  pdf.setLineWidth(0.5)
  if (ground) pdf.setFillColor(ground)
  pdf.rect(x, y, full, height, ground ? 'FD' : 'S')
  columns.forEach(({ align = 'left' }, column) => {
    const width = widths[column]
    if (column > 0) pdf.line(x, y, x, y + height)
    const at = align === 'left' ? x + padding : align === 'right' ? x + width - padding : x + width / 2
    lines[column].forEach((text, place) => {
      if (text) writeText(pdf, text, at, y + padding + place * size * lineHeight, { size, bold, colour, align })
    })
    x += width
  })
  return height
}

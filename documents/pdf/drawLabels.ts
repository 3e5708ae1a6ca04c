import type { jsPDF } from 'jspdf'
import { newPdf } from './newPdf.ts'

/** Labels of one size side by side and under each other; all in points. */
export interface LabelGrid {
  page: { width: number; height: number }
  /** where the first label begins */
  left: number
  top: number
  columns: number
  rows: number
  width: number
  height: number
  gap: number
}

/** Fills as many pages as the labels need, row by row; `draw` gets the left upper corner of each. */
export async function drawLabels<L>(
  grid: LabelGrid,
  labels: readonly L[],
  draw: (pdf: jsPDF, label: L, x: number, y: number) => void,
  progress: (part: number) => void = () => undefined,
): Promise<jsPDF> {
  const { page, columns } = grid
  const pdf = await newPdf(page.width, page.height)
  const perPage = columns * grid.rows
  labels.forEach((label, index) => {
    const place = index % perPage
    if (index > 0 && place === 0) pdf.addPage([page.width, page.height], page.width > page.height ? 'l' : 'p')
    const x = grid.left + (place % columns) * (grid.width + grid.gap)
    const y = grid.top + Math.floor(place / columns) * (grid.height + grid.gap)
    draw(pdf, label, x, y)
    if (index % 20 === 0) progress(index / labels.length)
  })
  return pdf
}

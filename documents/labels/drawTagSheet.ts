import type { jsPDF } from 'jspdf'
import { drawBarcode } from '../pdf/drawBarcode.ts'
import { drawLabels, type LabelGrid } from '../pdf/drawLabels.ts'
import { a4 } from '../pdf/newPdf.ts'
import { lineHeight, textWidth, writeText } from '../pdf/writeText.ts'
import { everyCopy, type Tag } from './Tag.ts'

const gap = 12
const margin = 24
const width = (a4.width - 2 * margin - 2 * gap) / 3
const height = width * 0.66

const grid: LabelGrid = {
  page: a4,
  left: margin,
  top: (a4.height - 6 * height - 5 * gap) / 2,
  columns: 3,
  rows: 6,
  width,
  height,
  gap,
}

interface TagSheet {
  shopName: string
  tags: readonly Tag[]
}

/** The plain A4 sheet of 18 price tags. */
export const drawTagSheet = ({ shopName, tags }: TagSheet, progress?: (part: number) => void): Promise<jsPDF> =>
  drawLabels(grid, everyCopy(tags), (pdf, tag, x, y) => drawTag(pdf, shopName, tag, x, y), progress)

function drawTag(pdf: jsPDF, shopName: string, { name, variant, price, barcode }: Tag, x: number, y: number): void {
  const inner = 6
  const fit = { width: width - 2 * inner, shrinkTo: 0.8 }
  const left = x + inner
  pdf.setDrawColor('#888888')
  pdf.setLineWidth(0.8)
  pdf.rect(x, y, width, height, 'S')
  // from above: shop, name, size; from below: number, bars, price
  writeText(pdf, shopName.toUpperCase(), left, y + 5, { size: 7, bold: true, ...fit })
  writeText(pdf, name, left, y + (variant ? 14 : 24), { size: 9, bold: true, ...fit })
  const foot = y + height - 5
  writeText(pdf, barcode, x + width / 2, foot - 7 * lineHeight, { size: 7, align: 'center', ...fit })
  drawBarcode(pdf, barcode, { x: left, y: foot - 7 * lineHeight - 41, width: fit.width, height: 40 })
  writeText(pdf, price, left, foot - 7 * lineHeight - 41 - 10 * lineHeight, { size: 10, bold: true, ...fit })
  if (variant) drawVariant(pdf, variant, left, y + 26)
}

/** The size stands out, since customers look for it. */
function drawVariant(pdf: jsPDF, { size, color }: { size: string; color: string }, x: number, y: number): void {
  const text = size || '-'
  const chip = Math.min(textWidth(pdf, text, 16, true), 60) + 10
  pdf.setFillColor('#000000')
  pdf.roundedRect(x, y, chip, 19, 4, 4, 'F')
  writeText(pdf, text, x + chip / 2, y, { size: 16, bold: true, colour: '#ffffff', align: 'center', width: 60 })
  if (color) writeText(pdf, color, x + chip + 6, y + 5, { size: 9, width: 45, shrinkTo: 0.7 })
}

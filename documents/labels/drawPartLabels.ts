import type { jsPDF } from 'jspdf'
import { drawBarcode } from '../pdf/drawBarcode.ts'
import { drawLabels, type LabelGrid } from '../pdf/drawLabels.ts'
import { a4 } from '../pdf/newPdf.ts'
import { lineHeight, textWidth, wrapText, writeText } from '../pdf/writeText.ts'

/** What stands on the label of a spare part. Empty texts are left out. */
interface PartLabel {
  name: string
  numbers: string
  vehicles: string
  barcode: string
  price: string
}

interface PartLabels {
  shopName: string
  labels: readonly PartLabel[]
}

const margin = 20
const gap = 6
const inner = 6
const barHeight = 22

const grid: LabelGrid = {
  page: a4,
  left: margin,
  top: margin,
  columns: 3,
  rows: 8,
  gap,
  width: (a4.width - 2 * margin - 2 * gap) / 3,
  height: 94,
}

/** Shelf labels on A4 sheets to cut, 24 to a page. */
export async function drawPartLabels({ shopName, labels }: PartLabels, progress?: (part: number) => void) {
  const pdf = await drawLabels(grid, labels, (pdf, label, x, y) => drawLabel(pdf, shopName, label, x, y), progress)
  return pdf.setProperties({ title: 'Labels', author: 'Tallivo Auto Parts POS' })
}

function drawLabel(pdf: jsPDF, shopName: string, label: PartLabel, left: number, top: number): void {
  pdf.setDrawColor('#b0b0b0')
  pdf.setLineWidth(0.6)
  pdf.roundedRect(left, top, grid.width, grid.height, 4, 4, 'S')
  const x = left + inner
  const width = grid.width - 2 * inner
  const name = wrapText(pdf, label.name, width, 8.5, true).slice(0, 2)
  const lines = [
    { text: shopName, size: 6.5, colour: '#666666' },
    ...name.map((text) => ({ text, size: 8.5, bold: true })),
    { text: label.numbers, size: 7 },
    { text: label.vehicles, size: 7, colour: '#444444' },
  ]
  let y = top + inner
  for (const { text, ...writing } of lines.filter((line) => line.text)) {
    writeText(pdf, text, x, y, { ...writing, width, shrinkTo: 0.85 })
    y += writing.size * lineHeight
  }
  const foot = top + grid.height - inner
  writeText(pdf, label.price, x + width, foot - 10 * lineHeight, { size: 10, bold: true, align: 'right' })
  const free = width - textWidth(pdf, label.price, 10, true) - 4
  if (label.barcode) drawBarcode(pdf, label.barcode, { x, y: foot - barHeight, width: free, height: barHeight })
}

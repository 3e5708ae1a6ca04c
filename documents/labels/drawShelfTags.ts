import type { jsPDF } from 'jspdf'
import { sumOf } from '#core/formats/sumOf.ts'
import { drawBarcode } from '../pdf/drawBarcode.ts'
import { drawLabels, type LabelGrid } from '../pdf/drawLabels.ts'
import { a4 } from '../pdf/newPdf.ts'
import { lineHeight, textWidth, wrapText, writeText } from '../pdf/writeText.ts'

/** What stands on the price tag of a shelf. */
export interface ShelfTag {
  name: string
  urdu: string
  rack: string
  price: string
  /** struck through beside the price; empty for none */
  mrp: string
  barcode: string
}

export type ShelfTagSize = 'small' | 'medium' | 'large'

const margin = 20
const gap = 6

const sizes: Record<ShelfTagSize, { columns: number; rows: number; scale: number }> = {
  small: { columns: 4, rows: 8, scale: 0.75 },
  medium: { columns: 3, rows: 6, scale: 1 },
  large: { columns: 2, rows: 4, scale: 1.45 },
}

interface ShelfTags {
  shopName: string
  size: ShelfTagSize
  withBarcode: boolean
  tags: readonly ShelfTag[]
}

/** One price tag for each product, on A4 sheets to cut. */
export function drawShelfTags(content: ShelfTags, progress?: (part: number) => void): Promise<jsPDF> {
  const { columns, rows, scale } = sizes[content.size]
  const grid: LabelGrid = {
    page: a4,
    left: margin,
    top: margin,
    columns,
    rows,
    gap,
    width: (a4.width - 2 * margin - (columns - 1) * gap) / columns,
    height: (a4.height - 2 * margin - (rows - 1) * gap) / rows,
  }
  return drawLabels(grid, content.tags, (pdf, tag, x, y) => drawTag(pdf, content, tag, { x, y, scale, grid }), progress)
}

interface Place {
  x: number
  y: number
  scale: number
  grid: LabelGrid
}

/** One piece of a tag, from top to bottom; the space that is left is shared between them. */
interface Piece {
  height: number
  draw: (y: number) => void
}

function drawTag(pdf: jsPDF, content: ShelfTags, tag: ShelfTag, { x, y, scale, grid }: Place): void {
  pdf.setDrawColor('#000000')
  pdf.setLineWidth(1.1)
  pdf.roundedRect(x, y, grid.width, grid.height, 6, 6, 'S')
  const inner = 7 * scale
  const line = { x: x + inner, width: grid.width - 2 * inner, scale }
  const pieces = [
    headPiece(pdf, content.shopName, tag.rack, line),
    namePiece(pdf, tag, line),
    pricePiece(pdf, tag, line),
    ...(content.withBarcode ? [codePiece(pdf, tag.barcode, line)] : []),
  ]
  const free = grid.height - 2 * inner - sumOf(pieces, ({ height }) => height)
  let at = y + inner
  for (const { height, draw } of pieces) {
    draw(at)
    at += height + free / (pieces.length - 1)
  }
}

interface Line {
  x: number
  width: number
  scale: number
}

function headPiece(pdf: jsPDF, shopName: string, rack: string, { x, width, scale }: Line): Piece {
  const size = 6.5 * scale
  return {
    height: size * lineHeight,
    draw(y) {
      const side = rack ? textWidth(pdf, rack, size) + 6 : 0
      writeText(pdf, shopName.toUpperCase(), x, y, { size, bold: true, width: width - side, shrinkTo: 0.8 })
      if (rack) writeText(pdf, rack, x + width, y, { size, colour: '#666666', align: 'right' })
    },
  }
}

function namePiece(pdf: jsPDF, { name, urdu }: ShelfTag, { x, width, scale }: Line): Piece {
  const size = 9 * scale
  const lines = wrapText(pdf, name, width, size, true).slice(0, 2)
  const urduHeight = urdu ? size * 1.5 : 0
  return {
    height: lines.length * size * lineHeight + urduHeight,
    draw(y) {
      lines.forEach((text, place) => {
        writeText(pdf, text, x, y + place * size * lineHeight, { size, bold: true, width })
      })
      const urduAt = y + lines.length * size * lineHeight
      if (urdu) writeText(pdf, urdu, x + width, urduAt, { size, align: 'right', width, shrinkTo: 0.8 })
    },
  }
}

function pricePiece(pdf: jsPDF, { price, mrp }: ShelfTag, { x, width, scale }: Line): Piece {
  const size = 18 * scale
  const small = 7 * scale
  return {
    height: size * lineHeight,
    draw(y) {
      const mrpWidth = mrp ? textWidth(pdf, mrp, small) : 0
      const priceWidth = mrp ? width - mrpWidth - 5 : width
      writeText(pdf, price, x, y, { size, bold: true, width: priceWidth, shrinkTo: 0.4 })
      if (!mrp) return
      const at = x + Math.min(textWidth(pdf, price, size, true), priceWidth) + 5
      const top = y + size * 0.93 - small * 0.93
      writeText(pdf, mrp, at, top, { size: small, colour: '#666666' })
      pdf.setDrawColor('#666666')
      pdf.setLineWidth(0.06 * small)
      pdf.line(at, top + small * 0.62, at + mrpWidth, top + small * 0.62)
    },
  }
}

function codePiece(pdf: jsPDF, barcode: string, { x, width, scale }: Line): Piece {
  const bars = 22 * scale
  const size = 6 * scale
  return {
    height: bars + 1 + size * lineHeight,
    draw(y) {
      drawBarcode(pdf, barcode, { x, y, width, height: bars })
      writeText(pdf, barcode, x + width / 2, y + bars + 1, { size, align: 'center', width })
    },
  }
}

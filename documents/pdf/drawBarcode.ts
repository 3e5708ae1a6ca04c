import type { jsPDF } from 'jspdf'
import { barcodeShape } from '../codes/codeShape.ts'
import { mm } from './newPdf.ts'

interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** label printers have 8 in a millimetre; bars of whole dots are as wide on paper as they should be */
const dot = mm / 8

/** white that scanners need beside the bars, in modules; the rest is in the margins around */
const quiet = 6

/** Draws a Code 128 barcode in the middle of its box. */
export function drawBarcode(pdf: jsPDF, text: string, { x, y, width, height }: Box): void {
  const shape = barcodeShape(text)
  if (shape.bars.length === 0 || height <= 0) return
  const dots = Math.floor(width / (shape.width + quiet) / dot)
  const module = dots >= 1 ? dots * dot : width / shape.width
  const left = Math.round((x + (width - shape.width * module) / 2) / dot) * dot
  pdf.setFillColor('#000000')
  for (const [start, , bar] of shape.bars) pdf.rect(left + start * module, y, bar * module, height, 'F')
}

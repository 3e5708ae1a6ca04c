import type { jsPDF } from 'jspdf'
import { barcodeShape } from '../codes/codeShape.ts'
import { mm } from './newPdf.ts'

interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** label printers have 8 dots per millimetre; bars of a whole number of dots print at their exact width */
const dot = mm / 8

/** the quiet zone beside the bars, in modules; the label's margins provide the rest */
const quiet = 6

/** Whether its thinnest bars get two dots of a label printer. Bars of one dot are too thin for many scanners. */
export const isEasyToScan = (text: string, width: number): boolean =>
  width >= (barcodeShape(text).width + quiet) * 2 * dot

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

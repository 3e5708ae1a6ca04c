import type { jsPDF } from 'jspdf'
import { barcodeShape } from '../codes/codeShape.ts'
import { a4, mm } from './newPdf.ts'

interface Box {
  x: number
  y: number
  width: number
  height: number
}

/**
 * Bars of a whole number of dots print at their exact width. `quiet` is the white beside the bars, in modules; the
 * label's margins provide the rest.
 */
const labelPrinter = { dot: mm / 8, quiet: 6 }
/** A4 sheets come from office printers, which leave long codes wider bars. Their labels have frames to cut along. */
const officePrinter = { dot: 72 / 300, quiet: 10 }

/** Whether its thinnest bars get two dots of a label printer. Bars of one dot are too thin for many scanners. */
export const isEasyToScan = (text: string, width: number): boolean =>
  width >= (barcodeShape(text).width + labelPrinter.quiet) * 2 * labelPrinter.dot

/** Draws a Code 128 barcode in the middle of its box. */
export function drawBarcode(pdf: jsPDF, text: string, { x, y, width, height }: Box): void {
  const shape = barcodeShape(text)
  if (shape.bars.length === 0 || height <= 0) return
  const isSheet = pdf.internal.pageSize.getWidth() > a4.width - 1
  const { dot, quiet } = isSheet ? officePrinter : labelPrinter
  const dots = Math.floor(width / (shape.width + quiet) / dot)
  const module = dots >= 1 ? dots * dot : width / shape.width
  const left = Math.round((x + (width - shape.width * module) / 2) / dot) * dot
  pdf.setFillColor('#000000')
  for (const [start, , bar] of shape.bars) pdf.rect(left + start * module, y, bar * module, height, 'F')
}

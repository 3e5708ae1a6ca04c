import type { jsPDF, TextOptionsLight } from 'jspdf'
import { sumOf } from '#core/formats/sumOf.ts'
import { leftToRightMark, urdu } from '#core/formats/texts.ts'
import type { Family } from './newPdf.ts'

interface Writing {
  /** points */
  size: number
  bold?: boolean
  colour?: string
  /** `x` is the left end, the middle or the right end of the line */
  align?: 'left' | 'center' | 'right'
  /** the available width: a longer text is shrunk, then truncated */
  width?: number
  /** how small it may become, as a part of its size */
  shrinkTo?: number
}

/** Writes one line whose top is at `y`. */
export function writeText(pdf: jsPDF, text: string, x: number, y: number, writing: Writing): void {
  const { bold = false, colour = '#000000', align = 'left', width, shrinkTo = 1 } = writing
  let { size } = writing
  pdf.setFont(fontFor(text), bold ? 'bold' : 'normal')
  pdf.setFontSize(size)
  const whole = width === undefined ? 0 : pdf.getTextWidth(text)
  if (width !== undefined && whole > width) {
    size *= Math.max(shrinkTo, width / whole)
    pdf.setFontSize(size)
    text = cutToWidth(pdf, text, width)
  }
  pdf.setTextColor(colour)
  writeLine(pdf, text, x, y + ascent * size, align)
}

/** Writes a line in the font that is set, so that what stands behind an Urdu name stays there. */
export function writeLine(pdf: jsPDF, text: string, x: number, baseline: number, align: Writing['align'] = 'left') {
  const write = (line: string, left: number, options: TextOptionsLight) =>
    pdf.text(shapeWordEnds(pdf, line), left, baseline, {
      ...(urdu.test(line) ? scriptOptions(line) : undefined),
      ...options,
    })
  if (!text.includes(leftToRightMark)) return void write(text, x, { align })
  // The library does not know the mark, so names, dots and numbers are written one behind the other, from left to right.
  const parts = text.split(leftToRightMark).flatMap((part) => part.split(/(?<= • )/))
  const widthOf = (part: string) => pdf.getTextWidth(pdf.processArabic(part))
  let left = x - sumOf(parts, widthOf) * { left: 0, center: 0.5, right: 1 }[align]
  for (const part of parts) {
    write(part, left, { isInputRtl: urdu.test(part.charAt(0)) })
    left += widthOf(part)
  }
}

/** The library takes Urdu punctuation and vowel signs for letters and would join a word's last letter to them. */
export const shapeWordEnds = (pdf: jsPDF, text: string): string =>
  text.replace(/[\p{Script=Arabic}\p{M}]*\p{Script=Arabic}(?=[۔،؛؟]|\p{M}+(?!\p{L}))/gu, (word) =>
    pdf.processArabic(word),
  )

/** the height of a letter above the baseline, as a fraction of the font size */
const ascent = 0.93

export const lineHeight = 1.2

const fontFor = (text: string): Family => (urdu.test(text) ? 'Naskh' : 'Roboto')

export function textWidth(pdf: jsPDF, text: string, size: number, bold = false): number {
  pdf.setFont(fontFor(text), bold ? 'bold' : 'normal')
  pdf.setFontSize(size)
  return pdf.getTextWidth(text)
}

/** Breaks a text into lines that fit; most fit into one. */
export function wrapText(pdf: jsPDF, text: string, width: number, size: number, bold = false): string[] {
  // a letter is never wider than its size, so short texts need no measuring
  if (!text.includes('\n') && (text.length * size <= width || textWidth(pdf, text, size, bold) <= width)) return [text]
  return pdf.splitTextToSize(text, width)
}

/** The bidirectional options for a text in both scripts: its first letter decides the reading direction. */
const scriptOptions = (text: string): TextOptionsLight => ({
  isInputVisual: false,
  isOutputVisual: true,
  isSymmetricSwapping: true,
  isInputRtl: urdu.test(text.match(/\p{L}/u)?.[0] ?? ''),
})

function cutToWidth(pdf: jsPDF, text: string, width: number): string {
  if (pdf.getTextWidth(text) <= width + 0.01) return text
  const letters = [...text]
  while (letters.length > 1 && pdf.getTextWidth(`${letters.join('')}…`) > width) letters.pop()
  return `${letters.join('').trimEnd()}…`
}

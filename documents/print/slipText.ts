/** Helpers for plain-text slips in a monospaced font. */

/** In the middle of the line; a text too long is cut. */
export const centred = (text: string, width: number): string =>
  text.length >= width ? text.slice(0, width) : ' '.repeat(Math.floor((width - text.length) / 2)) + text

/** Cut or filled up to the width, on the left or on the right of it. */
const leftCell = (text: string, width: number): string => text.slice(0, width).padEnd(width)
export const rightCell = (text: string, width: number): string => text.slice(0, width).padStart(width)

interface SlipPaper {
  /** millimetres */
  width: number
  textWidth: number
  /** letters in a line of text */
  columns: number
}

/** The paper of the printer settings: a text that begins with "80" is the wide roll, any other the narrow one. */
export const slipPaper = (paper: string): SlipPaper =>
  paper.startsWith('80') ? { width: 80, textWidth: 72, columns: 48 } : { width: 58, textWidth: 48, columns: 32 }

/** A value at the right edge that is never cut; the label gets the rest of the line. */
export const amountLine = (label: string, value: string, width: number): string =>
  `${leftCell(label, Math.max(width - value.length - 1, 0))} ${value}`

/** The same with nothing cut: a long label makes the line longer than the paper. */
export const fullLine = (label: string, value: string, width: number): string =>
  `${label.padEnd(width - value.length - 1)} ${value}`

/** A slip's plain text: dots and long dashes become hyphens, pictures and signs are left out. */
export const printerSafeText = (text: string): string =>
  text.replace(/[•—–]/g, '-').replace(/[^ -~\p{L}\p{M}\p{N}\p{P}\u200c]/gu, '')

/** A text as lines of at most this width, broken between words where that is possible. */
export const wrapLines = (text: string, width: number): string[] =>
  text.match(new RegExp(`\\S.{0,${width - 1}}(?=\\s|$)|\\S{${width}}`, 'g'))?.map((line) => line.trimEnd()) ?? []

/** Lines as the text of a slip. One that is too long goes on in the next. */
export const slipLines = (lines: readonly string[], width: number): string =>
  lines
    .map(printerSafeText)
    .flatMap((line) => (line.length > width ? wrapLines(line, width) : [line]))
    .map((line) => `${line}\n`)
    .join('')

/** A heading in the middle of the slip, over as many lines as it needs. */
export const centredLines = (text: string, width: number): string[] =>
  wrapLines(text, width).map((line) => centred(line, width))

/** A label with its value at the right edge, or below it when the line has no room for both. Nothing is cut. */
export const pairLines = (label: string, value: string, width: number): string[] =>
  label.length + value.length < width
    ? [fullLine(label, value, width)]
    : [...wrapLines(label, width), ...wrapLines(value, width).map((line) => line.padStart(width))]

import type { jsPDF } from 'jspdf'
import { sumOf } from '#core/formats/sumOf.ts'
import { drawTable, type PageArea, type PdfTable } from './drawTable.ts'
import { a4, newPdf } from './newPdf.ts'
import { lineHeight, textWidth, writeText } from './writeText.ts'

export interface PdfReport {
  /** the shop; stands on every page, like the lines under it */
  title: string
  lines: readonly string[]
  /** a PNG or JPEG as a data URL */
  logo?: string
  /** of title, table heads and marked sums */
  accent: string
  /** what the report is, at the right of the header */
  heading?: { title: string; subtitle?: string }
  /** labelled values before the first table */
  figures?: readonly (readonly [label: string, value: string])[]
  /** bars under the figures */
  chart?: readonly { label: string; amount: number }[]
  tables: readonly PdfTable[]
  /** sums in a box after the last table */
  summary?: readonly { text: string; bold?: boolean; marked?: boolean }[]
  landscape?: boolean
}

const side = 36
const logoSize = 54
const titleSize = 20
const lineSize = 10
const footHeight = 34

/** A report of any length: its header and the heads of its tables come again on every page, each with its number. */
export async function drawReport(
  report: PdfReport,
  progress: (part: number) => void = () => undefined,
): Promise<jsPDF> {
  const pdf = report.landscape ? await newPdf(a4.height, a4.width) : await newPdf()
  const top = side + headHeight(report) + 14
  const count = sumOf(report.tables, ({ rows }) => rows.length)
  let drawn = 0
  const rowDrawn = () => {
    if (++drawn % 50 === 0) progress(drawn / count)
  }
  const { width, height } = pdf.internal.pageSize
  const area = { left: side, right: width - side, top, bottom: height - footHeight, y: top }
  if (report.figures?.length) drawFigures(pdf, report.figures, area)
  if (report.chart) drawChart(pdf, report.chart, report.accent, area)
  for (const table of report.tables) {
    // a title or a row of headings never stands alone at the foot of a page
    keepTogether(pdf, area, 70)
    if (table.title) drawTableTitle(pdf, table.title, area)
    area.y = drawTable(pdf, table, area, report.accent, rowDrawn) + 16
  }
  if (report.summary) drawSummary(pdf, report, area)
  const logo = fittedLogo(pdf, report.logo)
  const pages = pdf.getNumberOfPages()
  for (let page = 1; page <= pages; page++) {
    pdf.setPage(page)
    drawHead(pdf, report, logo)
    writeText(pdf, `Page ${page} / ${pages}`, width - side, height - footHeight + 8, {
      size: 9,
      colour: muted,
      align: 'right',
    })
  }
  return pdf
}

const muted = '#55617a'
const line = '#cdd6e4'
const stripe = '#f7f9fc'

function headHeight({ logo, lines, heading }: PdfReport): number {
  const text = titleSize * lineHeight + 4 + Math.max(lines.length, heading ? 1 : 0) * lineSize * lineHeight
  return logo ? Math.max(text, logoSize) : text
}

function drawHead(pdf: jsPDF, report: PdfReport, logo: Logo | undefined): void {
  const { title, lines, accent, heading } = report
  if (logo) {
    const { width, height } = logo
    // the name has the document hold the picture once
    pdf.addImage(
      logo.picture,
      side + (logoSize - width) / 2,
      side + (logoSize - height) / 2,
      width,
      height,
      'logo',
      'FAST',
    )
  }
  const x = logo ? side + logoSize + 12 : side
  const space = pdf.internal.pageSize.width - side - x
  const headingWidth = heading ? drawHeading(pdf, report, space / 2 - 12) + 12 : 0
  const width = space - headingWidth
  writeText(pdf, title, x, side, { size: titleSize, bold: true, colour: accent, width, shrinkTo: 0.6 })
  lines.forEach((text, place) => {
    const y = side + titleSize * lineHeight + 4 + place * lineSize * lineHeight
    writeText(pdf, text, x, y, { size: lineSize, colour: muted, width, shrinkTo: 0.75 })
  })
}

/** Returns the width that the heading takes of the given one. */
function drawHeading(pdf: jsPDF, report: PdfReport, width: number): number {
  const { heading: { title = '', subtitle = '' } = {}, accent } = report
  const right = pdf.internal.pageSize.width - side
  const fitted = { align: 'right', width, shrinkTo: 0.7 } as const
  writeText(pdf, title, right, side + 5.5, { ...fitted, size: 14, bold: true, colour: accent })
  writeText(pdf, subtitle, right, side + titleSize * lineHeight + 4, { ...fitted, size: lineSize, colour: muted })
  const ruleAt = side + headHeight(report) + 5
  pdf.setDrawColor(accent)
  pdf.setLineWidth(2)
  pdf.line(side, ruleAt, right, ruleAt)
  return Math.min(width, Math.max(textWidth(pdf, title, 14, true), textWidth(pdf, subtitle, lineSize)))
}

/** "Label: value" pairs in a row that wraps. */
function drawFigures(pdf: jsPDF, figures: NonNullable<PdfReport['figures']>, area: PageArea): void {
  const size = 9.5
  let x = area.left
  for (const [label, value] of figures) {
    const labelWidth = textWidth(pdf, `${label}: `, size)
    const width = labelWidth + textWidth(pdf, value, size, true)
    if (x > area.left && x + width > area.right) {
      x = area.left
      area.y += size * lineHeight + 4
    }
    writeText(pdf, `${label}:`, x, area.y, { size, colour: muted })
    writeText(pdf, value, x + labelWidth, area.y, { size, bold: true, width: area.right - x - labelWidth })
    x += width + 14
  }
  area.y += size * lineHeight + 10
}

interface Logo {
  /** a binary string: a data URL would be decoded again for every page */
  picture: string
  width: number
  height: number
}

/** The logo at the size that fits its square; none when it is no picture that a PDF can hold. */
function fittedLogo(pdf: jsPDF, address = ''): Logo | undefined {
  try {
    const picture = atob(address.slice(address.indexOf(',') + 1))
    const { width, height } = pdf.getImageProperties(picture)
    const scale = logoSize / Math.max(width, height)
    return { picture, width: width * scale, height: height * scale }
  } catch {
    return undefined
  }
}

/** Starts a new page if this height no longer fits. */
function keepTogether(pdf: jsPDF, area: PageArea, height: number): void {
  if (area.y + height <= area.bottom) return
  pdf.addPage()
  area.y = area.top
}

function drawTableTitle(pdf: jsPDF, title: string, area: PageArea): void {
  writeText(pdf, title, area.left, area.y, { size: 12, bold: true })
  area.y += 18
}

function drawSummary(pdf: jsPDF, { summary = [], accent }: PdfReport, area: PageArea): void {
  const height = 30
  keepTogether(pdf, area, height)
  const { y } = area
  const width = area.right - area.left
  pdf.setDrawColor(line)
  pdf.setFillColor(stripe)
  pdf.roundedRect(side, y, width, height, 6, 6, 'FD')
  const size = 10
  const widths = summary.map(({ text, bold }) => textWidth(pdf, text, size, bold))
  const needed = sumOf(widths, (text) => text)
  const least = 10 * (summary.length - 1)
  const scale = Math.min(1, (width - 20 - least) / needed)
  const gap = (width - 20 - needed * scale) / Math.max(1, summary.length - 1)
  let x = area.left + 10
  summary.forEach(({ text, bold, marked }, place) => {
    writeText(pdf, text, x, y + 9, { size: size * scale, bold, colour: marked ? accent : '#24304a' })
    x += widths[place] * scale + gap
  })
}

function drawChart(pdf: jsPDF, points: NonNullable<PdfReport['chart']>, colour: string, area: PageArea): void {
  const tallest = 90
  const most = Math.max(...points.map(({ amount }) => amount))
  const width = (area.right - area.left) / points.length
  points.forEach(({ label, amount }, at) => {
    const height = most > 0 ? Math.max((amount / most) * tallest, 1) : 1
    const left = area.left + at * width
    pdf.setFillColor(colour).rect(left + width * 0.15, area.y + tallest - height, width * 0.7, height, 'F')
    writeText(pdf, label, left + width / 2, area.y + tallest + 4, { size: 7, colour: muted, align: 'center' })
  })
  area.y += tallest + 28
}

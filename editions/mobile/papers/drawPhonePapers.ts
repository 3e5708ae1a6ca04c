/*
 * Draws a two-party agreement as a PDF, one page for each copy, with the same content except for
 * the copy's name in the header box. Each block takes the height where it may start and returns
 * the height for the next one, so header, tables, photos, statement and signatures must run in
 * that order. Tables without filled rows and an empty photo row return the height they were given
 * and leave no gap. The blocks share one margin and usable width.
 */
import type { jsPDF } from 'jspdf'
import { filledRows, type LabelValue } from '#core/receipts/receipt.ts'
import { a4, newPdf } from '#documents/pdf/newPdf.ts'
import { textWidth, wrapText, writeText } from '#documents/pdf/writeText.ts'

/** A page that both sides sign, printed once for each. */
export interface Agreement {
  shop: { name: string; contact: string; logo?: string }
  title: string
  /**
   * One page is drawn for each name, and the name is printed in the box at the top right.
   */
  copies: readonly string[]
  time: string
  /** by their headings; rows without a value are left out */
  tables: Record<string, readonly LabelValue[]>
  photos: readonly (readonly [label: string, picture: string])[]
  statement: string
  urdu: string
  signatures: readonly [string, string]
}

const ink = '#4C22A8'
const grid = '#9AA3B2'
const margin = 36
const width = a4.width - 2 * margin

/**
 * Resolves to the finished document without saving or printing it; that is left to the caller.
 */
export async function drawAgreement(agreement: Agreement): Promise<jsPDF> {
  const pdf = await newPdf()
  agreement.copies.forEach((copy, place) => {
    // A new PDF already has its first page, so only later copies add one.
    if (place > 0) pdf.addPage()
    let y = phoneDocHeader(pdf, agreement, copy)
    // Object.entries keeps the order in which the tables were written, and that is their order on
    // paper.
    for (const [title, rows] of Object.entries(agreement.tables)) y = phoneDocTable(pdf, y, title, filledRows(rows))
    y = phoneDocPhotoRow(pdf, y, agreement.photos)
    y = drawStatement(pdf, y, agreement)
    phoneDocSignatureRow(pdf, y, agreement.signatures)
  })
  return pdf
}

// Each block below answers the height at which the next one begins.

function phoneDocHeader(pdf: jsPDF, { shop, title, time }: Agreement, copy: string): number {
  // An unreadable logo counts as none, so the name and contact then start at the margin and no
  // hole is left. With a logo they move right by its 44 plus a gap of 10.
  const hasLogo = shop.logo && drawPicture(pdf, shop.logo, margin, margin, 44, 44)
  const x = hasLogo ? margin + 54 : margin
  // Measured at the same size and weight in which the copy name is written below; the 16 is a
  // padding of 8 on either side.
  const box = textWidth(pdf, copy, 9, true) + 16
  const boxLeft = margin + width - box
  writeText(pdf, shop.name, x, margin + 2, {
    size: 17,
    bold: true,
    colour: ink,
    width: boxLeft - x - 10,
    shrinkTo: 0.6,
  })
  writeText(pdf, shop.contact, x, margin + 26, { size: 9, width: boxLeft - x - 10, shrinkTo: 0.7 })
  pdf
    .setDrawColor(ink)
    .setLineWidth(1.2)
    .roundedRect(boxLeft, margin + 8, box, 22, 4, 4)
  writeText(pdf, copy, boxLeft + 8, margin + 13.5, { size: 9, bold: true, colour: ink })
  pdf.setFillColor(ink).rect(margin, margin + 52, width, 26, 'F')
  writeText(pdf, title, a4.width / 2, margin + 57, { size: 13, bold: true, colour: '#FFFFFF', align: 'center' })
  writeText(pdf, `Tareekh / waqt: ${time}`, margin, margin + 86, { size: 9.5 })
  // With a margin of 36 the title band covers 88 to 114, the time stands at 122 and the next block
  // begins at 142.
  return margin + 106
}

function phoneDocTable(pdf: jsPDF, top: number, title: string, rows: readonly LabelValue[]): number {
  // Also keeps Math.max below from getting an empty list, which would make the label column
  // infinitely narrow.
  if (rows.length === 0) return top
  writeText(pdf, title, margin, top, { size: 10, bold: true, colour: ink })
  // The label column fits its widest label, with 6 before the text and 8 after it; the values get
  // the rest of the width.
  const labels = Math.max(...rows.map(([label]) => textWidth(pdf, label, 9.5))) + 14
  const height = 18
  pdf.setDrawColor(grid).setLineWidth(0.6)
  rows.forEach(([label, value], place) => {
    const y = top + 15 + place * height
    pdf.rect(margin, y, labels, height).rect(margin + labels, y, width - labels, height)
    writeText(pdf, label, margin + 6, y + 3.5, { size: 9.5 })
    writeText(pdf, value, margin + labels + 6, y + 3.5, {
      size: 9.5,
      bold: true,
      width: width - labels - 12,
      shrinkTo: 0.6,
    })
  })
  // The grid starts 15 below the title and a gap of 10 follows it. Three rows from 142 fill 157 to
  // 211, and the next block begins at 221.
  return top + 25 + rows.length * height
}

function phoneDocPhotoRow(pdf: jsPDF, y: number, photos: Agreement['photos']): number {
  // Unreadable pictures go first, so that they use up none of the five places.
  const shown = photos.filter(([, picture]) => pictureSize(pdf, picture)).slice(0, 5)
  // Frames are 6 apart, but none is needed after the last; adding 6 to the width lets the last
  // frame end exactly at the right margin.
  const each = (width + 6) / shown.length
  shown.forEach(([label, picture], place) => {
    const x = margin + place * each
    drawPicture(pdf, picture, x + 1, y + 1, each - 8, 76)
    pdf
      .setDrawColor(grid)
      .setLineWidth(1)
      .rect(x, y, each - 6, 78)
    writeText(pdf, label, x + (each - 6) / 2, y + 81, { size: 8, align: 'center' })
  })
  return shown.length > 0 ? y + 100 : y
}

function drawStatement(pdf: jsPDF, top: number, { statement, urdu }: Agreement): number {
  // The border's height depends on how many lines the texts wrap to, so it is drawn last. Three
  // lines and two Urdu lines end at 8 + 39 + 6 + 36 = 89 below the top, which gives a box 93 high.
  let y = top + 8
  for (const line of wrapText(pdf, statement, width - 16, 9.5)) {
    writeText(pdf, line, margin + 8, y, { size: 9.5 })
    y += 13
  }
  y += 6
  for (const line of wrapText(pdf, urdu, width - 16, 11)) {
    writeText(pdf, line, margin + width - 8, y, { size: 11, align: 'right' })
    y += 18
  }
  pdf
    .setDrawColor(grid)
    .setLineWidth(0.6)
    .rect(margin, top, width, y + 4 - top)
  return y + 4
}

function phoneDocSignatureRow(pdf: jsPDF, top: number, labels: Agreement['signatures']): void {
  const y = top + 40
  labels.forEach((label, place) => {
    // Centres the two signatures at a quarter and three quarters of the usable width.
    const middle = margin + width * (0.25 + place / 2)
    pdf
      .setDrawColor('#000000')
      .setLineWidth(1)
      .line(middle - 100, y, middle + 100, y)
    writeText(pdf, label, middle, y + 3, { size: 9, align: 'center' })
    pdf.setLineWidth(0.8).rect(middle - 31, y + 22, 62, 70)
    writeText(pdf, 'Angutha', middle, y + 95, { size: 8, align: 'center' })
  })
}

/** None for what is no picture that a PDF can hold. */
function pictureSize(pdf: jsPDF, picture: string): { width: number; height: number } | undefined {
  try {
    // The prefix is tested first, and the catch covers image data that the library cannot read;
    // callers see undefined either way.
    return picture.startsWith('data:image/') ? pdf.getImageProperties(picture) : undefined
  } catch {
    return undefined
  }
}

/** Fits a picture into the middle of a box; false when it cannot be read. */
function drawPicture(pdf: jsPDF, picture: string, x: number, y: number, boxWidth: number, boxHeight: number): boolean {
  const size = pictureSize(pdf, picture)
  if (!size) return false
  // The smaller ratio keeps the proportions and fits both sides. A 200 by 400 picture in a 44 by
  // 44 box gets 0.11, so it is drawn 22 by 44 and moved 11 to the right. Small pictures are
  // enlarged in the same way.
  const scale = Math.min(boxWidth / size.width, boxHeight / size.height)
  const [wide, high] = [size.width * scale, size.height * scale]
  pdf.addImage(picture, x + (boxWidth - wide) / 2, y + (boxHeight - high) / 2, wide, high)
  return true
}

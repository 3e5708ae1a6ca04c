import type { jsPDF } from 'jspdf'
import type { StickerSettings } from '#core/products/stickerSettings.ts'
import { drawBarcode, isEasyToScan } from '../pdf/drawBarcode.ts'
import { drawLabels } from '../pdf/drawLabels.ts'
import { mm } from '../pdf/newPdf.ts'
import { lineHeight, writeText } from '../pdf/writeText.ts'
import { stickerGrid } from './stickerGrid.ts'
import { codeSize, smallSize, stickerLines, stickerMargin, withRoomForBars } from './stickerLines.ts'
import { everyCopy, type Tag } from './Tag.ts'

interface Stickers {
  shopName: string
  layout: StickerSettings
  tags: readonly Tag[]
}

/** Labels of the shop's own size and design, for a roll or for A4 sheets to cut. */
export function drawStickers({ shopName, layout, tags }: Stickers, progress?: (part: number) => void): Promise<jsPDF> {
  const { page, margin, gap, columns, rows } = stickerGrid(layout)
  const grid = {
    page: { width: page.width * mm, height: page.height * mm },
    left: margin * mm,
    top: margin * mm,
    gap: gap * mm,
    columns,
    rows,
    width: layout.w * mm,
    height: layout.h * mm,
  }
  const draw = (pdf: jsPDF, tag: Tag, x: number, y: number) => {
    if (!layout.roll) {
      pdf.setDrawColor('#d0d0d0')
      pdf.setLineWidth(0.4)
      pdf.rect(x, y, grid.width, grid.height, 'S')
    }
    const fitted = withRoomForBars(layout, shopName, tag)
    designs[layout.design](pdf, fitted, { tag, lines: stickerLines(fitted, shopName, tag) }, innerBox(grid, x, y))
  }
  return drawLabels(grid, everyCopy(tags), draw, progress)
}

interface Box {
  x: number
  y: number
  width: number
  height: number
}

interface Content {
  tag: Tag
  lines: ReturnType<typeof stickerLines>
}

type Design = (pdf: jsPDF, layout: StickerSettings, content: Content, box: Box) => void

const inner = stickerMargin * mm

const innerBox = ({ width, height }: Pick<Box, 'width' | 'height'>, x: number, y: number): Box => ({
  x: x + inner,
  y: y + inner,
  width: width - 2 * inner,
  height: height - 2 * inner,
})

const classic: Design = (pdf, layout, { tag, lines }, box) => {
  let y = drawLines(pdf, lines, box)
  if (layout.price) {
    const size = layout.font + 1
    const price = tag.mrp && layout.mrp ? `${tag.price}  (${tag.mrp})` : tag.price
    writeText(pdf, price, box.x, y, { size, bold: true, width: box.width, shrinkTo: 0.7 })
    y += size * lineHeight
  }
  drawCode(pdf, layout, tag, below(box, y + 1))
}

const side: Design = (pdf, layout, { tag, lines }, box) => {
  const gap = 1.5 * mm
  const left = layout.price ? { ...box, width: (box.width - gap) * 0.6 } : box
  const end = drawLines(pdf, lines, left) + 1
  const isUnderPrice = !isEasyToScan(tag.barcode, left.width)
  drawCode(pdf, layout, tag, below(isUnderPrice ? box : left, end))
  if (!layout.price) return
  const priceHeight = isUnderPrice ? end - box.y : box.height
  const width = box.width - gap - left.width
  const middle = box.x + box.width - width / 2
  const size = layout.font + 4
  const withMrp = layout.mrp && tag.mrp !== ''
  const top = box.y + (priceHeight - size * lineHeight - (withMrp ? smallSize(layout) * lineHeight : 0)) / 2
  writeText(pdf, tag.price, middle, top, { size, bold: true, align: 'center', width, shrinkTo: 0.3 })
  if (withMrp) {
    writeText(pdf, tag.mrp, middle, top + size * lineHeight, {
      size: smallSize(layout),
      align: 'center',
      width,
      shrinkTo: 0.5,
    })
  }
}

const ticket: Design = (pdf, layout, { tag, lines }, box) => {
  let { y } = box
  if (layout.price) {
    const size = layout.font + 1
    const price = tag.mrp && layout.mrp ? `${tag.price}   ${tag.mrp}` : tag.price
    pdf.setFillColor('#000000')
    pdf.rect(box.x, y, box.width, size * lineHeight + 2, 'F')
    writeText(pdf, price, box.x + box.width / 2, y + 1, {
      size,
      bold: true,
      colour: '#ffffff',
      align: 'center',
      width: box.width - 4,
      shrinkTo: 0.7,
    })
    y += size * lineHeight + 3
  }
  drawCode(pdf, layout, tag, below(box, drawLines(pdf, lines, below(box, y), true) + 1))
}

const designs: Record<StickerSettings['design'], Design> = { classic, side, ticket }

const below = (box: Box, y: number): Box => ({ ...box, y, height: box.y + box.height - y })

/** Returns where they end. */
function drawLines(pdf: jsPDF, lines: Content['lines'], { x, y, width }: Box, centred = false): number {
  for (const { text, size, bold } of lines) {
    const at = centred ? x + width / 2 : x
    writeText(pdf, text, at, y, { size, bold, align: centred ? 'center' : 'left', width, shrinkTo: 0.8 })
    y += size * lineHeight
  }
  return y
}

/** The bars take the height that is left. */
function drawCode(pdf: jsPDF, layout: StickerSettings, { barcode }: Tag, box: Box): void {
  const size = codeSize(layout)
  const height = layout.code ? box.height - size * lineHeight : box.height
  drawBarcode(pdf, barcode, { ...box, height })
  if (!layout.code) return
  writeText(pdf, barcode, box.x + box.width / 2, box.y + height, {
    size,
    align: 'center',
    width: box.width,
    shrinkTo: 0.5,
  })
}

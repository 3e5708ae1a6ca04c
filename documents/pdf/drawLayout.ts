import type { jsPDF } from 'jspdf'
import { urdu } from '#core/formats/texts.ts'
import { qrShape } from '../codes/codeShape.ts'
import { type Block, box, type PdfLayout, row, space, stack, type Table, type TableLine, text } from './layout.ts'
import { addFont, newPdf } from './newPdf.ts'
import { writeLine } from './writeText.ts'

const faces = { 400: 'Regular', 500: 'Medium', 600: 'SemiBold', 700: 'Bold', 800: 'ExtraBold' }

/** A block that is measured for its width. `height` may be more than its own, where a row stretches it. */
interface Placed {
  height: number
  draw(x: number, y: number, height?: number): void
}

type Of<Type extends Block['type']> = Extract<Block, { type: Type }>

export async function drawLayout(
  layout: PdfLayout,
  progress: (part: number) => void = () => undefined,
): Promise<jsPDF> {
  const { title, author, creator, margin, foot = space() } = layout
  const pdf = await newPdf(layout.width, layout.height)
  await Promise.all(Object.values(faces).map((face) => addFont(pdf, `Poppins-${face}`)))
  pdf.setProperties({ title, author, creator })
  const width = layout.width - 2 * margin
  const measure = (block: Block = space()) => place(pdf, block, width)
  const footTop = layout.height - 0.7 * margin - measure(foot).height
  const laterHead = measure(layout.laterHead)
  let y = margin

  const newPage = () => {
    pdf.addPage()
    laterHead.draw(margin, margin)
    y = margin + laterHead.height
  }
  const fits = (height: number) => y + height <= footTop - 8
  const put = (placed: Placed) => {
    placed.draw(margin, y)
    y += placed.height
  }
  const putTable = (table: Table) => {
    const head = measure(tableLine(table, table.head))
    table.rows.forEach((line, at) => {
      const placed = measure(tableLine(table, line))
      const isFull = !fits(placed.height + (at === 0 ? head.height : 0))
      if (isFull) newPage()
      if (isFull || at === 0) put(head)
      put(placed)
      if (at % 100 === 99) progress(at / table.rows.length)
    })
  }

  for (const [at, block] of layout.body.entries()) {
    if (block.type === 'newPage') newPage()
    else if (block.type === 'table') putTable(block)
    else {
      const placed = measure(block)
      // A heading never stands alone at the foot of a page.
      const isFull = !fits(placed.height + (layout.body[at + 1]?.type === 'table' ? 44 : 0))
      if (isFull && block.type === 'space') continue
      if (isFull) newPage()
      put(placed)
    }
  }

  const pages = pdf.getNumberOfPages()
  for (let page = 1; page <= pages; page++) {
    pdf.setPage(page)
    const filled = JSON.stringify(foot).replace('{page}', String(page)).replace('{pages}', String(pages))
    measure(JSON.parse(filled)).draw(margin, footTop)
  }
  return pdf
}

const tableLine = ({ widths, styles }: Table, { cells, fill, style, colours }: TableLine): Block =>
  box(
    row(
      styles.map((own, at) =>
        text(cells[at] ?? '', { ...own, ...style, ...(colours?.[at] && { colour: colours[at] }) }),
      ),
      { widths, gap: 6 },
    ),
    { fill, padding: [4, 6] },
  )

function place(pdf: jsPDF, block: Block, width: number): Placed {
  switch (block.type) {
    case 'text':
      return placeText(pdf, block, width)
    case 'stack':
      return placeStack(pdf, block, width)
    case 'row':
      return placeRow(pdf, block, width)
    case 'box':
      return placeBox(pdf, block, width)
    case 'table':
      return place(pdf, stack([block.head, ...block.rows].map((line) => tableLine(block, line))), width)
    case 'qr':
      return { height: block.size, draw: (x, y) => drawQr(pdf, block, x, y) }
    case 'picture':
      return { height: block.size, draw: (x, y) => drawPicture(pdf, block, x, y) }
    case 'shape':
      return { height: block.size, draw: (x, y) => fillOutline(pdf, block, x, y) }
    default:
      return { height: block.type === 'space' ? block.height : 0, draw: () => undefined }
  }
}

/** Arrows become hyphens, and what neither font has is left out. */
const pdfSafeText = (text: string): string =>
  text.replace(/[⇄→←]/g, '-').replace(/[^\n -~\u00a0-\u024f–—‘’“”•…\u0600-\u06ff\u200e]/g, '')

function chooseFont(pdf: jsPDF, { text, size, weight = 400 }: Of<'text'>): void {
  if (urdu.test(text)) pdf.setFont('Naskh', weight >= 600 ? 'bold' : 'normal')
  else pdf.setFont(`Poppins-${faces[weight]}`, 'normal')
  pdf.setFontSize(size)
}

const lineWidth = (pdf: jsPDF, line: string, spacing = 0) => pdf.getTextWidth(line) + spacing * (line.length - 1)

function placeText(pdf: jsPDF, block: Of<'text'>, width: number): Placed {
  const { size, colour = '#000000', align = 'left' } = block
  const safe = pdfSafeText(block.text)
  const spacing = urdu.test(safe) ? 0 : (block.spacing ?? 0)
  chooseFont(pdf, block)
  const whole = lineWidth(pdf, safe, spacing)
  // The library breaks lines without knowing of the letter spacing.
  const lines: string[] =
    whole <= width + 0.1 && !safe.includes('\n')
      ? [safe]
      : pdf.splitTextToSize(safe, width * Math.min(1, lineWidth(pdf, safe) / whole))
  const lineHeight = size * 1.4
  return {
    height: lines.length * lineHeight,
    draw(x, y) {
      if (safe === '') return
      chooseFont(pdf, block)
      pdf.setTextColor(colour)
      const side = { left: 0, center: 0.5, right: 1 }[align]
      lines.forEach((line, at) => {
        const baseline = y + at * lineHeight + size * 1.05
        if (urdu.test(safe)) writeLine(pdf, line, x + width * side, baseline, align)
        else pdf.text(line, x + (width - lineWidth(pdf, line, spacing)) * side, baseline, { charSpace: spacing })
      })
    },
  }
}

function placeStack(pdf: jsPDF, { children, gap }: Of<'stack'>, width: number): Placed {
  const placed = children.map((child) => place(pdf, child, width))
  return {
    height: placed.reduce((sum, { height }) => sum + height, gap * Math.max(0, placed.length - 1)),
    draw(x, y) {
      for (const child of placed) {
        child.draw(x, y)
        y += child.height + gap
      }
    },
  }
}

function placeRow(pdf: jsPDF, { children, widths = [], gap = 0, align = 'top' }: Of<'row'>, width: number): Placed {
  const wanted = children.map((_, at) => widths[at] ?? 1)
  const shares = wanted.reduce<number>((sum, one) => sum + (typeof one === 'number' ? one : 0), 0)
  const free = wanted.reduce<number>(
    (rest, one) => rest - (typeof one === 'number' ? 0 : one.fixed),
    width - gap * (children.length - 1),
  )
  const sizes = wanted.map((one) => (typeof one === 'number' ? (free * one) / shares : one.fixed))
  const placed = children.map((child, at) => place(pdf, child, sizes[at]))
  const height = Math.max(0, ...placed.map((child) => child.height))
  const drop = { top: 0, stretch: 0, middle: 0.5, bottom: 1 }[align]
  return {
    height,
    draw(x, y) {
      placed.forEach((child, at) => {
        child.draw(x, y + (height - child.height) * drop, align === 'stretch' ? height : undefined)
        x += sizes[at] + gap
      })
    },
  }
}

function placeBox(pdf: jsPDF, block: Of<'box'>, available: number): Placed {
  const { child, fill, border, borderWidth = 0.8, radius = 0, hug, turn } = block
  const [above, beside] = block.padding ?? [0, 0]
  let width = available
  if (hug && child.type === 'text') {
    chooseFont(pdf, child)
    width = Math.min(available, lineWidth(pdf, pdfSafeText(child.text), child.spacing) + 2 * beside)
  }
  const indent = (available - width) * { left: 0, center: 0.5, right: 1 }[hug ?? 'left']
  const content = place(pdf, child, width - 2 * beside)
  const ownHeight = content.height + 2 * above
  return {
    height: ownHeight,
    draw(left, y, height = ownHeight) {
      const x = left + indent
      if (turn) turnAround(pdf, x + width / 2, y + height / 2, turn)
      if (fill) pdf.setFillColor(fill)
      if (border) pdf.setDrawColor(border).setLineWidth(borderWidth)
      const style = fill && border ? 'FD' : fill ? 'F' : border && 'S'
      if (style && radius) pdf.roundedRect(x, y, width, height, radius, radius, style)
      else if (style) pdf.rect(x, y, width, height, style)
      content.draw(x + beside, y + above)
      if (turn) pdf.restoreGraphicsState()
    },
  }
}

/** Until the graphics state is restored. A PDF's own y axis runs upwards. */
function turnAround(pdf: jsPDF, x: number, fromTop: number, angle: number): void {
  const y = pdf.internal.pageSize.height - fromTop
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  pdf.saveGraphicsState()
  pdf.setCurrentTransformationMatrix(pdf.Matrix(cos, sin, -sin, cos, x - x * cos + y * sin, y - x * sin - y * cos))
}

function drawQr(pdf: jsPDF, { text, size }: Of<'qr'>, x: number, y: number): void {
  const { bars, width } = qrShape(text)
  const module = size / width
  pdf.setFillColor('#000000')
  // One path for all of them, so that no hairlines show between the modules.
  for (const [left, top, across, down] of bars)
    pdf.rect(x + left * module, y + top * module, across * module, down * module, null)
  pdf.fill()
}

/** A picture that a PDF cannot hold is left out. */
function drawPicture(pdf: jsPDF, { url, size }: Of<'picture'>, x: number, y: number): void {
  try {
    const natural = pdf.getImageProperties(url)
    const scale = size / Math.max(natural.width, natural.height)
    const [width, height] = [natural.width * scale, natural.height * scale]
    pdf.addImage(url, x + (size - width) / 2, y + (size - height) / 2, width, height, undefined, 'FAST')
  } catch (error) {
    console.error(error)
  }
}

function fillOutline(pdf: jsPDF, { corners, size, colour }: Of<'shape'>, x: number, y: number): void {
  const steps = corners.slice(1).map(([across, down], at) => [across - corners[at][0], down - corners[at][1]])
  pdf.setFillColor(colour).lines(steps, x + corners[0][0] * size, y + corners[0][1] * size, [size, size], 'F', true)
}

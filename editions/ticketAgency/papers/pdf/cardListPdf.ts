/*
 * Lays out a report as a PDF page: brand and title, a panel of summary figures, one table for each
 * section and, if a receipt is given, its total. The helpers return layout blocks and agencyPdf
 * puts them on the page in the order of the list. The number of columns decides between upright
 * and landscape, which in turn sets how many figures share a line of the panel.
 */
import { say } from '#core/formats/say.ts'
import { type LabelValue, type ReceiptData, totalText } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type Block, box, type PdfLayout, row, space, stack } from '#documents/pdf/layout.ts'
import { pdfTable } from '#documents/reports/reportFormats.ts'
import type { Report, ReportSection } from '#kit/data/report.ts'
import { travelThanks } from '../agencyReceipt.ts'
import {
  agencyPdf,
  brandBlock,
  caption,
  colours,
  grey,
  ink,
  type PdfColumn,
  pages,
  pill,
  sectionTitle,
  stripedTable,
  turned,
} from './pdfParts.ts'

function summaryPanel(summary: readonly LabelValue[], perRow: number): Block {
  const card = (pair?: LabelValue) => (pair ? stack([caption(pair[0]), ink(pair[1], 10.5, 700)]) : space())
  // Six pairs at four to a line give two lines. The places left over are filled with empty blocks,
  // so the last line keeps the same columns as the one above.
  const rows = Array.from({ length: Math.ceil(summary.length / perRow) }, (_, line) =>
    row(
      Array.from({ length: perRow }, (_, at) => card(summary[line * perRow + at])),
      { gap: 10 },
    ),
  )
  return box(stack(rows, 8), { fill: colours.tint, radius: 8, padding: [10, 12] })
}

/** Columns share the width by their longest text in the first rows; very long texts break. */
function tableBlocks(section: ReportSection): Block[] {
  const { title, columns, rows, totals } = pdfTable(section)
  const heading = title ? sectionTitle(title) : space(12)
  // An empty section keeps its heading and says so in words, without a table.
  if (rows.length === 0) return [heading, grey(say('No entries', 'Koi entry nahi'), 8.5)]
  // The totals are measured too, as they can be wider than any row. A longer text after row 300
  // doesn't widen its column.
  const sample = [...rows.slice(0, 300), totals ?? []]
  const sized = columns.map(({ label, align }, at): PdfColumn => {
    // The share is the longest length plus 2, with the length capped at 30: a longest text of 6
    // gives 8, one of 45 gives 32. The cap keeps one long column from squeezing the others.
    const longest = Math.max(label.length, ...sample.map((cells) => cells[at]?.length ?? 0))
    return [label, 2 + Math.min(30, longest), align]
  })
  return [heading, stripedTable(sized, rows, { size: columns.length > 8 ? 7.4 : 8.2, footer: totals })]
}

function totalBar(receipt: ReceiptData): Block {
  const total = ink(totalText(receipt), 19, 700, {
    align: 'right',
    colour: receipt.settled ? colours.accent : colours.due,
  })
  const bar = box(row([ink(receipt.totalLabel, 11, 700), total], { widths: [2, 4], align: 'middle' }), {
    fill: colours.tint,
    radius: 8,
    padding: [7, 12],
  })
  // An empty block takes 11 of 20 parts, so the bar stands on the right, in line with the title
  // above.
  return stack([space(12), row([space(), bar], { widths: [11, 9] })])
}

/** Any list or report, and the documents that have no design of their own. */
export function cardListPdf(
  shop: ShopController,
  report: Report,
  look: { receipt?: ReceiptData; landscape?: boolean },
): PdfLayout {
  const { title, subtitle, sections, summary = [] } = report
  // A caller's landscape wins, even when false; otherwise one section with 8 or more columns turns
  // the whole document.
  const { receipt, landscape = sections.some(({ headers }) => headers.length > 7) } = look
  const heading = stack(
    [
      ink(title, 16, 800, { colour: colours.accent, align: 'right' }),
      subtitle && grey(subtitle, 8, { align: 'right' }),
      receipt?.stamp && pill(receipt.stamp, receipt.settled),
    ],
    2,
  )
  // Parts that don't apply are falsy entries in this list, so a report without summary or receipt
  // keeps the order of the rest.
  return agencyPdf(shop, title, landscape ? turned(pages.a4) : pages.a4, [
    row([brandBlock(shop, 40), heading], { widths: [11, 9], gap: 12 }),
    summary.length > 0 && stack([space(14), summaryPanel(summary, landscape ? 6 : 4)]),
    ...sections.flatMap(tableBlocks),
    receipt && totalBar(receipt),
    space(16),
    ink(travelThanks(), 10.5, 700, { colour: colours.accent }),
  ])
}

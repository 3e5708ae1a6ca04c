/*
 * Maps each kind of document to the function that draws it; the worker picks one by its key.
 */
import { drawPartLabels } from '../labels/drawPartLabels.ts'
import { drawShelfTags } from '../labels/drawShelfTags.ts'
import { drawStickers } from '../labels/drawStickers.ts'
import { drawTagSheet } from '../labels/drawTagSheet.ts'
import { drawLayout } from './drawLayout.ts'
import { drawReport } from './drawReport.ts'

/** What the background worker can draw. Its input is plain data. */
export const drawings = {
  report: drawReport,
  layout: drawLayout,
  tagSheet: drawTagSheet,
  stickers: drawStickers,
  shelfTags: drawShelfTags,
  partLabels: drawPartLabels,
}

/**
 * `makePdf` imports this type alone, which checks kind and content without bringing the drawing
 * code into the page.
 */
export type PdfDrawings = typeof drawings

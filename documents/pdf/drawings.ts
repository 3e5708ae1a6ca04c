import { drawReport } from './drawReport.ts'

/** What the background worker can draw. Its input is plain data. */
export const drawings = { report: drawReport }

export type PdfDrawings = typeof drawings

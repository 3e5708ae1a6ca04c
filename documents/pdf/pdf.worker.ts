/*
 * Draws the requested kind in the worker and answers with the PDF's bytes.
 */
import { serveWork } from '../background/serveWork.ts'
import { drawings } from './drawings.ts'

serveWork<{ kind: keyof typeof drawings; content: never }>(async ({ kind, content }, progress) => {
  const pdf = await drawings[kind](content, progress)
  return pdf.output('arraybuffer')
})

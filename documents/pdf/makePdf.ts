import { runInWorker } from '../background/runInWorker.ts'
import type { PdfDrawings } from './drawings.ts'

/** Draws a document of one of the known kinds; returns nothing when the user stopped it. */
export async function makePdf<K extends keyof PdfDrawings>(
  title: string,
  kind: K,
  content: Parameters<PdfDrawings[K]>[0],
): Promise<Blob | undefined> {
  const open = () => new Worker(new URL('./pdf.worker.ts', import.meta.url), { type: 'module' })
  const file = await runInWorker(title, open, { kind, content })
  return file && new Blob([file], { type: 'application/pdf' })
}

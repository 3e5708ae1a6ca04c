import { withProgress } from '../withProgress.tsx'
import type { PdfDrawings } from './drawings.ts'
import type { PdfAnswer } from './pdf.worker.ts'

/**
 * Draws a document in the background, so that the page stays at work; longer ones show how far they are and can be
 * stopped, which answers nothing.
 */
export function makePdf<K extends keyof PdfDrawings>(
  title: string,
  kind: K,
  content: Parameters<PdfDrawings[K]>[0],
): Promise<Blob | undefined> {
  return withProgress(title, ({ report, signal }) => {
    const worker = new Worker(new URL('./pdf.worker.ts', import.meta.url), { type: 'module' })
    signal.addEventListener('abort', () => worker.terminate(), { once: true })
    return new Promise<Blob>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<PdfAnswer>) => {
        if ('part' in data) return report(data.part)
        if ('file' in data) resolve(new Blob([data.file], { type: 'application/pdf' }))
        else reject(new Error(data.error))
        worker.terminate()
      }
      worker.onerror = ({ message }) => reject(new Error(message || 'PDF'))
      worker.postMessage({ kind, content })
    })
  })
}

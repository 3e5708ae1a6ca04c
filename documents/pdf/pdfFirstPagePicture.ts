// The build for older browsers: shops keep their computers for long.
import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

/** The first page of a PDF as a PNG. The reader is large: load this file when it is needed. */
export async function pdfFirstPagePicture(pdf: Blob, dotsPerInch = 160): Promise<Blob> {
  GlobalWorkerOptions.workerSrc = workerUrl
  const reading = getDocument({ data: await pdf.arrayBuffer() })
  try {
    const page = await (await reading.promise).getPage(1)
    const viewport = page.getViewport({ scale: dotsPerInch / 72 })
    const canvas = Object.assign(document.createElement('canvas'), { width: viewport.width, height: viewport.height })
    await page.render({ canvas, viewport, intent: 'print' }).promise
    const picture = await new Promise<Blob | null>((made) => canvas.toBlob(made))
    if (!picture) throw new Error('PDF page nahi bana')
    return picture
  } finally {
    await reading.destroy()
  }
}

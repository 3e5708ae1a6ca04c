import type { RenderedPicture } from '../picture/renderWidgetPicture.ts'
import { openPrintDialog } from './openPrintDialog.ts'
import { slipPaper } from './slipText.ts'

/** dots; no strip of a slip is shorter, and it has this much white at its edges, which are rounded to whole pixels */
const shortest = 40
const white = 3

/** Prints slips that were drawn as pictures, one after another as one job. */
export async function printPictureSlip(
  pictures: readonly RenderedPicture[],
  paper: string,
  title: string,
): Promise<void> {
  await openPrintDialog({ title, pages: await Promise.all(pictures.map(inStrips)), styles: pictureSlipStyles(paper) })
}

/** Those of `inStrips`. The picture has the printer's own dots. */
export const pictureSlipStyles = (paper: string): string =>
  `.slip{width:${slipPaper(paper).textWidth}mm}` +
  '.slip canvas{display:block;width:100%;image-rendering:pixelated;break-inside:avoid}'

/**
 * The picture, cut at its blank lines: a slip longer than the printer's page goes on on the next without a halved letter,
 * and without a name whose price stands there.
 */
export async function inStrips({ png, width, height, keeps = [] }: RenderedPicture): Promise<HTMLElement> {
  const slip = Object.assign(document.createElement('div'), { className: 'slip' })
  const whole = canvasOf(await createImageBitmap(png), width, 0, height)
  const dots = new Uint32Array(whole.getContext('2d')!.getImageData(0, 0, width, height).data.buffer)
  const isBlank = (line: number) =>
    dots.subarray((line - white) * width, (line + white) * width).every((dot) => dot === 0xffffffff)
  const isKept = (line: number) => keeps.some(({ top, bottom }) => line > top && line < bottom)
  for (let top = 0, end = shortest; top < height; end++) {
    if (end < height && (!isBlank(end) || isKept(end))) continue
    slip.append(canvasOf(whole, width, top, Math.min(end, height)))
    top = end
    end += shortest
  }
  return slip
}

function canvasOf(picture: CanvasImageSource, width: number, top: number, end: number): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width, height: end - top })
  canvas.getContext('2d', { willReadFrequently: true })!.drawImage(picture, 0, -top)
  return canvas
}

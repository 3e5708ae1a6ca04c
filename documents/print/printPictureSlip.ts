import type { RenderedPicture } from '../picture/renderWidgetPicture.ts'
import { openPrintDialog } from './openPrintDialog.ts'
import { slipPaper } from './slipText.ts'

/** paper that is left over for the cutter */
const spare = 8

/** Prints slips that were drawn as pictures, one after another as one job. */
export async function printPictureSlip(
  pictures: readonly RenderedPicture[],
  paper: string,
  title: string,
): Promise<void> {
  const { width, textWidth } = slipPaper(paper)
  const margin = (width - textWidth) / 2
  const heights = pictures.map((picture) => (textWidth * picture.height) / picture.width)
  const addresses = pictures.map(({ png }) => URL.createObjectURL(png))
  try {
    await openPrintDialog({
      title,
      paper: { width, height: Math.max(...heights) + 2 * margin + spare, margin },
      pages: addresses.map((src) => Object.assign(document.createElement('img'), { src })),
      // the picture has the printer's own dots
      styles: `img{display:block;width:${textWidth}mm;image-rendering:pixelated}`,
    })
  } finally {
    for (const address of addresses) URL.revokeObjectURL(address)
  }
}

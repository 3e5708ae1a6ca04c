import type { ShopController } from '#core/shop/ShopController.ts'
import type { RenderedPicture } from '../picture/renderWidgetPicture.ts'
import { isPrinting, runPrint } from './printing.ts'
import { printPictureSlip } from './printPictureSlip.ts'
import { printTextSlip } from './printTextSlip.ts'

interface PrintJob {
  title: string
  text: string
  /** paper of the text; a picture brings its own width */
  paper: string
  /** draws the job; without it, or when it fails, the text is printed */
  picture?: () => Promise<RenderedPicture>
}

const pause = 500
const mostPauses = 60

/** Prints a job that may not be lost, such as a kitchen ticket: it waits for the print that is under way. */
export async function printJob(shop: ShopController, { title, text, paper, picture }: PrintJob): Promise<void> {
  for (let pauses = 0; isPrinting(shop); pauses++) {
    if (pauses === mostPauses) {
      shop.ports.notice(`Print fail: printer masroof hai (${title})`, true)
      return
    }
    await new Promise((resolve) => setTimeout(resolve, pause))
  }
  await runPrint(shop, async () => {
    const drawn = await picture?.().catch(() => undefined)
    if (drawn) await printPictureSlip([drawn], drawn.width >= 500 ? '80mm' : '58mm', title)
    else await printTextSlip([text], paper, title)
  })
}

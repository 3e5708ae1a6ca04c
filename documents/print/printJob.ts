import type { ShopController } from '#core/shop/ShopController.ts'
import type { RenderedPicture } from '../picture/renderWidgetPicture.ts'
import { printInTurn } from './printing.ts'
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

/** Prints a job that may not be lost, such as a kitchen ticket. */
export async function printJob(shop: ShopController, { title, text, paper, picture }: PrintJob): Promise<void> {
  await printInTurn(shop, title, async () => {
    const drawn = await picture?.().catch(() => undefined)
    if (drawn) await printPictureSlip([drawn], drawn.width >= 500 ? '80mm' : '58mm', title)
    else await printTextSlip([text], paper, title)
  })
}

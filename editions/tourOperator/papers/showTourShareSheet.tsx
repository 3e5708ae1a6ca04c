import { errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { ShopContext } from '#core/shop/useShop.ts'
import { saveFile } from '#documents/files/saveFile.ts'
import { renderWidgetPicture } from '#documents/picture/renderWidgetPicture.ts'
import { printWidget } from '#documents/print/printWidget.ts'
import { shareFile } from '#documents/share/shareFile.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { scaledJpeg } from '#kit/files/scaledJpeg.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { isAgencyFeatureOn } from '../access/features.ts'
import { openTourWhatsApp } from './handOut.ts'
import { a4Width, isRoll, type PaperForm, PaperPreview, PaperSheet } from './PaperSheet.tsx'

export interface TourPaper extends PaperForm {
  title: string
  /** the name of its files and of the print job */
  stem: string
  /** the WhatsApp message; without one there is no such button */
  text?: string
  phone?: string
  /** WhatsApp gets the picture, with the message as its caption */
  pictureFirst?: boolean
  extras?: readonly PageAction[]
}

/** Shows a paper as it will look, with the ways to hand it out. */
export function showTourShareSheet(shop: ShopController, paper: TourPaper): Promise<void> {
  const { title, width = a4Width, extras = [] } = paper
  const actions = [...outputActions(shop, paper), ...extras]
  return openSheet({
    title,
    width: isRoll(width) ? 620 : 840,
    content: () => (
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it is longer than the window, and the keyboard has to reach it
      <section aria-label={title} tabIndex={0}>
        <PaperPreview {...paper} />
      </section>
    ),
    foot: () =>
      actions.map(({ run, ...action }, at) => (
        <Button key={action.label} {...action} size="small" autoFocus={at === 0} onPress={run} />
      )),
  })
}

/** Under a last sheet that is full, the padding alone would begin an empty one. */
const manyPages = 'body>*{padding-bottom:0!important}'

function outputActions(shop: ShopController, paper: TourPaper): PageAction[] {
  const { title, stem, text, phone, pictureFirst, width = a4Width } = paper
  const print = () => printWidget(shop, sheetOf(shop, paper), { title: stem, width, roll: isRoll(width), manyPages })
  const share = (png: Blob) => shareFile(png, `${stem}.png`, text ?? title)
  const saveJpeg = async (png: Blob) => saveFile(await asJpeg(png), 'image/jpeg', `${stem}.jpg`, title)
  const actions: PageAction[] = [
    { label: 'Print / Save PDF', icon: 'printer', kind: 'primary', run: print },
    { label: 'Share PNG', icon: 'share', run: () => withPicture(shop, paper, share) },
    { label: 'Save JPG', icon: 'photo', run: () => withPicture(shop, paper, saveJpeg) },
  ]
  if (text === undefined || !(pictureFirst || isAgencyFeatureOn(shop, 't_wa'))) return actions
  const label = pictureFirst ? 'WhatsApp (PNG)' : 'WhatsApp'
  const run = () => (pictureFirst ? sendTourPicture(shop, paper) : openTourWhatsApp(text, phone))
  return [...actions, { label, icon: 'whatsapp', kind: 'send', run }]
}

/** Shares the paper as a picture. Where the device cannot, the picture is saved and the chat opened to attach it. */
export const sendTourPicture = (shop: ShopController, paper: TourPaper): Promise<unknown> =>
  withPicture(shop, paper, async (png) => {
    const { stem, title, text = title, phone } = paper
    const outcome = await shareFile(png, `${stem}.png`, text)
    if (outcome === 'saved' || outcome === 'fail') openTourWhatsApp(text, phone)
  })

/** It is drawn off screen, outside the page's providers. */
const sheetOf = (shop: ShopController, paper: PaperForm) => (
  <ShopContext value={shop}>
    <PaperSheet {...paper} />
  </ShopContext>
)

/** A picture can only be so tall, so that of a very long paper comes out smaller. */
const leastReadableScale = 0.75
const tooLong = 'Yeh tasveer ke liye bohat lamba hai — "Print / Save PDF" se bhejein.'

function withPicture(shop: ShopController, paper: PaperForm, use: (png: Blob) => Promise<unknown>): Promise<unknown> {
  const { width = a4Width } = paper
  return renderWidgetPicture(sheetOf(shop, paper), { width, ratio: isRoll(width) ? 3 : 2.2 })
    .then((picture) => (picture.width < width * leastReadableScale ? notice(tooLong, true) : use(picture.png)))
    .catch((error) => notice(`Nahi ho saka: ${errorText(error)}`, true))
}

async function asJpeg(png: Blob): Promise<Blob> {
  const picture = await createImageBitmap(png)
  return scaledJpeg(picture, { side: Number.POSITIVE_INFINITY, quality: 90 }).finally(() => picture.close())
}

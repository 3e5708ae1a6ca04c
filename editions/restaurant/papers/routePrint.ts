import { looseText, mapOf, parseMap } from '#core/database/field.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { toDataUrl } from '#documents/picture/fonts.ts'
import type { RenderedPicture } from '#documents/picture/renderWidgetPicture.ts'
import { printJob } from '#documents/print/printJob.ts'
import { paperClass, restaurantSettingsOf } from '../settings/settings.ts'

const printersKey = 'qd_printers_v1'

export type PrintKind = 'bill' | 'kot'

/** What this device has chosen: `viaPc` is "1" when it prints through the Main device. */
export const printerChoices = (shop: ShopController): Record<string, string> =>
  mapOf(looseText()).read(parseMap(shop.prefs.text(printersKey)))

export const savePrinterChoices = (shop: ShopController, changes: Record<string, string>): Promise<void> =>
  shop.prefs.set({ [printersKey]: JSON.stringify({ ...printerChoices(shop), ...changes }) })

interface RestaurantPrint {
  kind: PrintKind
  title: string
  text: string
  picture?: () => Promise<RenderedPicture>
  /** said when the Main device has printed it; here the print dialog speaks for itself */
  done: string
}

/** Prints through the Main device where that is chosen. When it does not print, the user is told and it is printed here. */
export async function routePrint(
  shop: ShopController,
  { kind, title, text, done, ...job }: RestaurantPrint,
): Promise<void> {
  const settings = restaurantSettingsOf(shop)
  const paper = paperClass(settings)
  const picture = settings.designPrint ? job.picture : undefined
  const { lan } = shop.ports
  if (printerChoices(shop).viaPc === '1' && lan.role === 'client') {
    const drawn = await picture?.()
      .then(sentPicture)
      .catch(() => undefined)
    const problem = await lan.forwardPrint({ kind, text, job: title, paper, ...drawn })
    if (!problem) return shop.ports.notice(`${done} (PC printer)`)
    shop.ports.warn(`PC printer: ${problem}\nSlip isi device se print ho rahi hai.`)
  }
  await printJob(shop, { title, text, paper, picture })
}

async function sentPicture({ png, width, height }: RenderedPicture) {
  const url = await toDataUrl(png)
  return { png: url.slice(url.indexOf(',') + 1), w: width, h: height }
}

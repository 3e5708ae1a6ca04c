import '#kit/theme/theme.css'
import '#kit/theme/fonts.css'
import { expect, test } from 'vitest'
import { commands } from 'vitest/browser'
import type { ShopController } from '#core/shop/ShopController.ts'
import { readCodes } from '#kit/files/readCodes.ts'
import { pdfFirstPagePicture } from '../pdf/pdfFirstPagePicture.ts'
import { printLabels } from './printLabels.tsx'

/** dots in an inch of the usual label printer */
const dots = 203

test.each([
  [50, 30],
  [50, 25],
  [38, 25],
])('an IMEI can be read from a label of %i by %i mm', async (width, height) => {
  const barcode = '351111111111119'
  const shop: Partial<ShopController> = { changed: () => {} }
  const printed = printLabels(shop as ShopController, 'Labels', [{ lines: [{ text: 'Nova 2', size: 9 }], barcode }])
  await expect.poll(() => document.title).toBe('Labels')
  const frame = [...document.querySelectorAll('iframe')].at(-1)!
  const pdf = await commands.printToPdf(frame.contentDocument!.documentElement.outerHTML, width, height)
  const label = await pdfFirstPagePicture(await (await fetch(`data:application/pdf;base64,${pdf}`)).blob(), dots)
  expect(await readCodes(await createImageBitmap(label))).toEqual([barcode])
  frame.contentWindow!.dispatchEvent(new Event('afterprint'))
  await printed
})

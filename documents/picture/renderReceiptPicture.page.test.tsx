import '#kit/theme/theme.css'
import '#kit/theme/fonts.css'
import { expect, test } from 'vitest'
import type { ReceiptStyle } from '#core/receipts/receipt.ts'
import { readCodes } from '#kit/files/readCodes.ts'
import { testReceipt } from '../testReceipt.ts'
import { renderReceiptPicture } from './renderReceiptPicture.ts'
import type { RenderedPicture } from './renderWidgetPicture.ts'

async function pixelsOf({ png }: RenderedPicture): Promise<ImageData> {
  const bitmap = await createImageBitmap(png)
  const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
  context.drawImage(bitmap, 0, 0)
  return context.getImageData(0, 0, bitmap.width, bitmap.height)
}

/** a shop's logo that is half red, half clear */
function logo(): string {
  const canvas = document.createElement('canvas')
  canvas.width = 200
  canvas.height = 100
  const context = canvas.getContext('2d')!
  context.fillStyle = '#c00'
  context.fillRect(0, 0, 100, 100)
  return canvas.toDataURL()
}

test.each<[ReceiptStyle, number]>([
  ['thermal58', 384],
  ['thermal80', 576],
])('%s prints %i dots wide, black and white alone, with codes that scanners read', async (style, width) => {
  const receipt = testReceipt(25, { logo: logo() })
  const picture = await renderReceiptPicture(receipt, style, true)
  const { data } = await pixelsOf(picture)
  expect(picture.width).toBe(width)
  expect(new Set(new Uint32Array(data.buffer))).toEqual(new Set([0xff000000, 0xffffffff]))
  expect((await readCodes(picture.png)).sort()).toEqual(['A1B-00421', receipt.qrData])
})

test.each<[ReceiptStyle, number, string[]]>([
  ['digital', 1080, []],
  ['a4', 1588, ['A1B-00421']],
])('%s is shared %i pixels wide', async (style, width, barcodes) => {
  const receipt = testReceipt(3)
  const picture = await renderReceiptPicture(receipt, style)
  expect(picture.width).toBe(width)
  expect((await readCodes(picture.png)).sort()).toEqual([...barcodes, receipt.qrData])
})

test('a very long receipt stays within what an iPhone draws', async () => {
  const { width, height } = await renderReceiptPicture(testReceipt(250), 'digital')
  expect(width * height).toBeLessThanOrEqual(4096 * 4096)
})

test('pictures that cannot be read and characters that no page can hold do not stop a receipt', async () => {
  const items = [{ ...testReceipt(1).items[0], name: 'Aata\u0000\u000b <b>&amp; \ud83d' }]
  const receipt = testReceipt(1, {
    items,
    logo: 'data:image/png;base64,AAAA',
    badgeImage: 'assets/banks/NONE.png',
  })
  const { png } = await renderReceiptPicture(receipt, 'thermal80', true)
  expect(await readCodes(png)).toContain(receipt.qrData)
  expect(document.body.querySelector('[inert]')).toBeNull()
})

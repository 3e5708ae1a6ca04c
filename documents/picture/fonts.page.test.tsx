/*
 * Draws receipts in a real page and judges their fonts by the pixels. The tests share one
 * `document.fonts`, so whatever one of them loads is there for the next.
 */
import '#kit/theme/theme.css'
import '#kit/theme/fonts.css'
import { expect, test } from 'vitest'
import { testReceipt } from '../testReceipt.ts'
import { embeddedFonts } from './fonts.ts'
import { renderReceiptPicture } from './renderReceiptPicture.ts'

// These tests have a file of their own, and their order matters: they need a page that has not loaded its fonts yet.

async function a4Pixels(name: string, subText = ''): Promise<Uint32Array> {
  const items = [{ ...testReceipt(1).items[0], name, subText }]
  const bitmap = await createImageBitmap((await renderReceiptPicture(testReceipt(1, { items }), 'a4')).png)
  const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
  context.drawImage(bitmap, 0, 0)
  // One number for each pixel, so that two pictures can be compared place by place.
  return new Uint32Array(context.getImageData(0, 0, bitmap.width, bitmap.height).data.buffer)
}

/**
 * A file counts from the moment its loading starts, even if it fails.
 */
const loadedEmojiFiles = () =>
  [...document.fonts].filter(({ family, status }) => family.includes('Emoji') && status !== 'unloaded').length

/**
 * Red is the lowest byte and blue the third: 240, 208, 48 is yellow, while white fails on its blue
 * of 255.
 */
const isYellow = (pixel: number) => (pixel & 255) > 220 && ((pixel >> 8) & 255) > 170 && ((pixel >> 16) & 255) < 110

test('the first picture after the start draws Urdu names in the Urdu font, and loads no emoji', async () => {
  const first = await a4Pixels('Chai 190', 'بڑے ڈبے')
  // Makes sure that the second picture has the Urdu font. Any pixel that differs then shows that
  // the first was drawn too early.
  await document.fonts.load('400 12px AppUrdu', 'ے')
  const later = await a4Pixels('Chai 190', 'بڑے ڈبے')
  expect(first.filter((pixel, at) => pixel !== later[at]).length).toBe(0)
  expect(loadedEmojiFiles()).toBe(0)
})

test('a picture shows an emoji in its colours, and carries only the emoji files that it needs', async () => {
  // The receipt itself has no yellow, so what is counted next comes from the emoji.
  expect((await a4Pixels('Kela')).filter(isYellow).length).toBe(0)
  expect((await a4Pixels('Kela 🍌')).filter(isYellow).length).toBeGreaterThan(50)
  expect(loadedEmojiFiles()).toBeLessThan(3)
  expect(await embeddedFonts('Kela')).not.toContain('Noto Color Emoji')
})

test('emoji from several font files are all in the first picture that has them', async () => {
  // The last sign is two emoji held together by a joiner, and the heart carries a variation
  // selector.
  const name = 'Burger 🍔 🚗 ❤️ 👨‍🍳'
  const first = await a4Pixels(name)
  const later = await a4Pixels(name)
  expect(first.filter((pixel, at) => pixel !== later[at]).length).toBe(0)
})

test("the screen's font list shows an emoji in its colours", async () => {
  const context = new OffscreenCanvas(60, 60).getContext('2d')!
  context.font = `40px ${getComputedStyle(document.body).fontFamily}`
  // A canvas does not wait for fonts: without this the emoji could be drawn before its file has
  // arrived.
  await document.fonts.load(context.font, '😀')
  context.fillText('😀', 5, 45)
  expect(new Uint32Array(context.getImageData(0, 0, 60, 60).data.buffer).filter(isYellow).length).toBeGreaterThan(300)
})

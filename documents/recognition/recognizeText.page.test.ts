/*
 * Draws two lines of text on a canvas and expects the recognition engine to read them back while
 * reporting its progress.
 */
import { expect, test } from 'vitest'
import { recognizeText } from './recognizeText.ts'

test('the text of a screenshot is read with what the page itself brings', async () => {
  const canvas = new OffscreenCanvas(560, 200)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  // A new canvas is transparent; the white ground gives the dark letters their contrast.
  context.fillRect(0, 0, 560, 200)
  context.fillStyle = '#111'
  context.font = '30px sans-serif'
  context.fillText('Amount Rs. 12,500.00', 30, 70)
  context.fillText('TID 98765432101', 30, 140)
  const heard = new Set<string>()
  const text = await recognizeText(await canvas.convertToBlob(), (status) => heard.add(status))
  expect(text.trim().split(/\n+/)).toEqual(['Amount Rs. 12,500.00', 'TID 98765432101'])
  expect(heard).toContain('recognizing text')
})

/*
 * Draws the sample receipts as phone-sized JPEG pictures and sends them through recognition and
 * then the parser, the same two steps that a picked screenshot takes. Each sample is tried in a
 * light and a dark look, since dark pictures are inverted before recognition.
 */
import { describe, expect, test } from 'vitest'
import { hasFindings, parseWalletReceipt } from './parseWalletReceipt.ts'
import { readScreenshot } from './readScreenshot.ts'
import { sampleAccounts, sampleReceipts } from './sampleReceipts.ts'

const looks = {
  light: { background: '#ffffff', label: '#5f6670', value: '#15181c' },
  dark: { background: '#14171b', label: '#a4abb5', value: '#f2f4f6' },
}

/** A phone's screen with these lines. */
function screenshot(text: string, look: typeof looks.light): Promise<Blob> {
  const canvas = new OffscreenCanvas(720, 1280)
  const context = canvas.getContext('2d')!
  context.fillStyle = look.background
  context.fillRect(0, 0, 720, 1280)
  context.font = '32px sans-serif'
  text.split('\n').forEach((line, index) => {
    const [left, right = ''] = line.split('\t')
    // Baselines lie 72 pixels apart from 140 on, so 16 lines fit: the last stands at 140 + 15 * 72
    // = 1220 of 1280.
    const y = 140 + index * 72
    context.fillStyle = /\d/.test(left) ? look.value : look.label
    context.fillText(left, 48, y)
    context.fillStyle = look.value
    // Ends the value at 672, which mirrors the left margin of 48 on a width of 720.
    context.fillText(right, 672 - context.measureText(right).width, y)
  })
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.85 })
}

const read = async (picture: Promise<Blob>) => parseWalletReceipt(await readScreenshot(await picture), sampleAccounts)

describe.each(['light', 'dark'] as const)('a %s screenshot', (look) => {
  test.each(sampleReceipts)('with %s is read right', async (_layout, text, { fee: _, ...fields }) => {
    // the printed fee goes into no form
    expect(await read(screenshot(text, looks[look]))).toMatchObject(fields)
  })
})

test('a picture of something else holds nothing', async () => {
  expect(hasFindings(await read(screenshot('Eid Mubarak to Everyone\nOpening hours 9 to 5', looks.light)))).toBe(false)
})

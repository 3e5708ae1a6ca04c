import readQr from 'jsqr'
import { expect, test } from 'vitest'
import { barcodeShape, type CodeShape, qrShape } from './codeShape.ts'

/** The code as it stands on paper: black on white, with the white border that scanners need. */
function painted({ width, height, bars }: CodeShape, scale: number) {
  const border = 4
  const side = { x: (width + 2 * border) * scale, y: (height + 2 * border) * scale }
  const pixels = new Uint8ClampedArray(side.x * side.y * 4).fill(255)
  for (const [left, top, w, h] of bars)
    for (let y = (top + border) * scale; y < (top + h + border) * scale; y++)
      for (let x = (left + border) * scale; x < (left + w + border) * scale; x++)
        pixels.fill(0, (y * side.x + x) * 4, (y * side.x + x) * 4 + 3)
  return readQr(pixels, side.x, side.y)
}

test.each([
  'TALLIVO|BILL|A1B-00421|5400|20260214',
  'TALLIVO|KHATA|حاجی سلیم|-1200|20260105',
  `POSLAN|${'x'.repeat(300)}`,
])('a QR code of %s is read back', (text) => {
  const code = painted(qrShape(text), 3)
  expect(new TextDecoder().decode(Uint8Array.from(code?.binaryData ?? []))).toBe(text)
})

test('a text that no barcode can hold has no bars', () => {
  for (const text of ['', 'آٹا']) expect(barcodeShape(text).bars).toEqual([])
})

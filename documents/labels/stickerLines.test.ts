import { expect, test } from 'vitest'
import { readStickerSettings } from '#core/products/stickerSettings.ts'
import { withRoomForBars } from './stickerLines.ts'

const kurta = {
  name: 'Kurta',
  variant: { size: 'L', color: 'White' },
  brand: '',
  price: 'Rs 1,850',
  mrp: '',
  barcode: '2026000012345',
  copies: 1,
}

test.each([
  [{ w: 38, h: 25, font: 7 }, 7],
  [{ w: 38, h: 25, font: 14 }, 9],
  [{ w: 38, h: 25, font: 11, design: 'side' }, 11],
  [{ w: 100, h: 50, font: 14 }, 14],
  [{ w: 15, h: 10, font: 7 }, 5],
])('%o leaves room for the bars with writing of %d points', (layout, font) => {
  expect(withRoomForBars(readStickerSettings(layout), 'Noor Garments', kurta).font).toBe(font)
})

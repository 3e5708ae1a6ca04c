/*
 * Checks how `readShopSettings` repairs stored values that are missing, malformed or out of range.
 */
import { expect, test } from 'vitest'
import { readStickerSettings } from '../products/stickerSettings.ts'
import { readShopSettings } from './shopSettings.ts'

test('shop settings take their defaults for what is missing or no sense', () => {
  const settings = readShopSettings({
    infoPatti: false,
    reminderText: '  ',
    comm: { ali: '5', bilal: 'x' },
    accounts: [' HBL ', '', 7],
    stk: { w: 200, h: 5, cols: 9, design: 'round', font: 30 },
  })
  // Sizes are drawn to the nearest limit: width 200 becomes 120, height 5 becomes 10.
  expect(settings).toMatchObject({
    infoPatti: false,
    extras: true,
    split: true,
    discLock: false,
    remindDays: 15,
    comm: { ali: 5, bilal: 0 },
    accounts: ['HBL'],
    stk: { w: 120, h: 10, cols: 4, design: 'classic', font: 14, shop: true, mrp: false },
  })
  // Blank text gives the default reminder, recognised by its placeholder.
  expect(settings.reminderText).toContain('{amount}')
  // Input that is no map gives the defaults.
  expect(readStickerSettings('x').w).toBe(38)
})

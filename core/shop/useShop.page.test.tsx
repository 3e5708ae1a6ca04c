/*
 * Draws a component on `useFollowing` with a bare object as the shop, and counts its draws while
 * the documents change.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import type { ShopController } from './ShopController.ts'
import { Signal } from './Signal.ts'
import { ShopContext, useFollowing } from './useShop.ts'

const changes = new Signal()
const shop = { changes, docs: { open: 1 }, tallies: {} }
const openCount = () => shop.docs.open
let drawn = 0

function Frame() {
  drawn++
  return useFollowing(openCount)
}

function change(open: number): void {
  // A new object is needed, since the hook compares `docs` by identity.
  shop.docs = { open }
  changes.emit()
}

test('a number on the frame follows the records, and only another number draws the frame again', async () => {
  const place = document.createElement('div')
  const root = createRoot(place)
  onTestFinished(() => root.unmount())
  root.render(
    <ShopContext value={shop as unknown as ShopController}>
      <Frame />
    </ShopContext>,
  )
  await expect.poll(() => place.textContent).toBe('1')

  const before = drawn
  change(1)
  // Longer than the 100 ms after which the hook looks again, so a needless draw would have
  // happened by now.
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(drawn).toBe(before)
  change(2)
  change(3)
  await expect.poll(() => place.textContent).toBe('3')
})

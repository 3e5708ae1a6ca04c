/*
 * Checks with real presses that `useSettled` holds back a layout change while the mouse is down
 * and lets it through after release. Both tests use one form, where a 200-pixel paragraph can
 * appear above the button that counts presses.
 */
import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { useSettled } from './useSettled.ts'

const pressed = vi.fn()

/** Leaving the field moves the button away from the press that has taken the focus. */
function Form() {
  const [isKnown, setKnown] = useState(false)
  return (
    <>
      <input aria-label="Naam" onBlur={() => setKnown(true)} />
      <button type="button" onClick={() => setKnown(true)}>
        Ali
      </button>
      {useSettled(isKnown) && <p style={{ height: 200 }}>Purana customer</p>}
      <button type="button" onClick={pressed}>
        Udhaar
      </button>
    </>
  )
}

test('a press counts, though what it changes moves the page', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => root.unmount())
  root.render(<Form />)
  // Gives the field the focus, so that the next press blurs it and sets `isKnown` between mouse
  // down and release.
  await page.getByLabelText('Naam').click()
  await page.getByRole('button', { name: 'Udhaar' }).click()
  await expect.element(page.getByText('Purana customer')).toBeVisible()
  expect(pressed).toHaveBeenCalledOnce()
})

test('what a press itself changes is shown', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => root.unmount())
  root.render(<Form />)
  // The field has no focus here, so the change comes from the click handler alone.
  await page.getByRole('button', { name: 'Ali' }).click()
  await expect.element(page.getByText('Purana customer')).toBeVisible()
})

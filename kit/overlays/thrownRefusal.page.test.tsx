import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { accepted } from '#core/database/refusal.ts'
import { showInFrame } from '../frame/showInFrame.tsx'
import { notices } from './notice.ts'
import { openForm } from './openForm.tsx'

let unmount = () => {}
afterEach(() => unmount())

test('a refusal thrown by a save keeps the form open with its reason, and nothing says "saved"', async () => {
  unmount = showInFrame(<p>Counter</p>)
  void openForm({
    title: 'Kharcha',
    values: {},
    fields: () => null,
    save: async () => accepted<undefined>({ refused: 'Din band ho chuka hai' }),
    saved: 'Save ho gaya',
  })
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.element(page.getByRole('dialog').getByRole('alert')).toHaveTextContent('Din band ho chuka hai')
  expect(notices.get()).toEqual([])
  await page.getByRole('button', { name: 'Cancel' }).click()
})

test('a refusal thrown outside a form is shown as it stands, and is not logged as an error', async () => {
  unmount = showInFrame(<p>Counter</p>)
  await expect.element(page.getByText('Counter')).toBeVisible()
  const reason = await Promise.resolve({ refused: 'Stock kam hai' })
    .then(accepted)
    .catch((error) => error)
  const event = new PromiseRejectionEvent('unhandledrejection', {
    promise: Promise.resolve(),
    reason,
    cancelable: true,
  })
  window.dispatchEvent(event)
  expect(notices.get().at(-1)).toMatchObject({ kind: 'error', text: 'Stock kam hai' })
  expect(event.defaultPrevented).toBe(true)
})

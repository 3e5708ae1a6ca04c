import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { accepted, refuse } from '#core/database/refusal.ts'
import { TextField } from '../fields/TextField.tsx'
import { showInFrame } from '../frame/showInFrame.tsx'
import { FormPage } from '../shapes/FormPage.tsx'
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

test('a refusal thrown by the save of a page is told before the next key, which may already wait', async () => {
  unmount = showInFrame(
    <FormPage title="Bill" isChanged={false} saveLabel="Save" save={() => refuse('Raqam likhein.')}>
      <TextField label="Raqam" value="" onChange={() => {}} />
    </FormPage>,
  )
  const save = page.getByRole('button', { name: 'Save' })
  await expect.element(save).toBeVisible()
  ;(save.element() as HTMLElement).click()
  for (let turns = 0; turns < 20; turns++) await undefined
  expect(notices.get().at(-1)).toMatchObject({ kind: 'error', text: 'Raqam likhein.' })
  expect(document.activeElement).toBe(page.getByLabelText('Raqam').element())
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

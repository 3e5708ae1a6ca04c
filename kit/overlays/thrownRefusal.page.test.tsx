import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { accepted, refuse } from '#core/database/refusal.ts'
import { NumberField } from '../fields/NumberField.tsx'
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
    <FormPage title="Bill" isChanged={false} saveLabel="Save" save={() => refuse('Raqam zyada hai.')}>
      <NumberField label="Raqam" value="500" onChange={() => {}} />
    </FormPage>,
  )
  const save = page.getByRole('button', { name: 'Save' })
  await expect.element(save).toBeVisible()
  ;(save.element() as HTMLElement).click()
  for (let turns = 0; turns < 20; turns++) await undefined
  expect(notices.get().at(-1)).toMatchObject({ kind: 'error', text: 'Raqam zyada hai.' })
  const field = page.getByLabelText('Raqam').element() as HTMLInputElement
  expect(document.activeElement).toBe(field)
  // what is typed now takes its place
  expect([field.selectionStart, field.selectionEnd]).toEqual([0, 3])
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

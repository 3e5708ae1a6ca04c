import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { NumberField } from '../fields/NumberField.tsx'
import { confirmDiscard } from '../overlays/confirm.tsx'
import { layers } from '../overlays/layers.ts'
import { openForm } from '../overlays/openForm.tsx'
import { openPage } from './openPage.ts'
import { useLeaveQuestion } from './PageStack.tsx'
import { showInFrame } from './showInFrame.tsx'

let lines = 0

function Bill() {
  useLeaveQuestion(() => lines === 0 || confirmDiscard())
  return <p>Bill</p>
}

/** Whether the browser would ask before its window is closed. */
function asks(): boolean {
  const event = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(event)
  return event.defaultPrevented
}

test('the browser asks before it closes a window with an unsaved bill or form, and only then', async () => {
  onTestFinished(showInFrame(<Bill />))
  onTestFinished(() => layers.set([]))
  await expect.element(page.getByText('Bill')).toBeVisible()
  lines = 1
  await expect.poll(asks).toBe(true)
  // who stays finds no second question
  expect(layers.get()).toEqual([])
  // also while the bill lies under another page
  void openPage(<p>Khata</p>)
  await expect.element(page.getByText('Khata')).toBeVisible()
  expect(asks()).toBe(true)
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText('Bill')).toBeVisible()
  lines = 0
  expect(asks()).toBe(false)
  void openForm({
    title: 'Kharcha',
    values: { amount: '' },
    fields: ({ values, set }) => (
      <NumberField label="Raqam" value={values.amount} onChange={(amount) => set({ amount })} />
    ),
    save: () => undefined,
  })
  await expect.element(page.getByLabelText('Raqam')).toHaveFocus()
  expect(asks()).toBe(false)
  await userEvent.keyboard('500')
  expect(asks()).toBe(true)
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(asks()).toBe(false)
})

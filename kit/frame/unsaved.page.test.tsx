/*
 * Checks in a browser when unsaved input makes the window ask before it closes, and what becomes
 * of a press on back during a save. The first test goes through a page with a leave question, a
 * page over it and a form dialog, sending a made-up `beforeunload` between the steps. The second
 * holds a save open by hand, goes back meanwhile, and then lets the save be refused or succeed.
 */
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { NumberField } from '../fields/NumberField.tsx'
import { confirmDiscard } from '../overlays/confirm.tsx'
import { layers } from '../overlays/layers.ts'
import { openForm } from '../overlays/openForm.tsx'
import { FormPage } from '../shapes/FormPage.tsx'
import { openPage } from './openPage.ts'
import { useLeaveQuestion, usePage } from './PageStack.tsx'
import { showInFrame } from './showInFrame.tsx'

/**
 * Shared with the test, which changes it without a render; the leave question reads it afresh when
 * asked.
 */
let lines = 0

function Bill() {
  useLeaveQuestion(() => lines === 0 || confirmDiscard())
  return <p>Bill</p>
}

/** Whether the browser would ask before its window is closed. */
function asks(): boolean {
  // Without `cancelable`, `preventDefault` would have no effect and the answer would always be
  // false.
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

/**
 * Becomes the resolver of the save in progress, so a call from the test ends that save: a text
 * refuses, undefined succeeds.
 */
let endSave = (_refused?: string) => {}

function Dish() {
  const { close } = usePage()
  const save = async () => {
    const refused = await new Promise<string | undefined>((resolve) => {
      endSave = resolve
    })
    if (!refused) close()
    return refused
  }
  return (
    <FormPage title="Biryani" isChanged saveLabel="Save" save={save}>
      <p>Rate</p>
    </FormPage>
  )
}

test('who goes back while his form is being saved is asked nothing, and stays where it is refused', async () => {
  onTestFinished(showInFrame(<p>Menu</p>))
  onTestFinished(() => layers.set([]))
  await expect.element(page.getByText('Menu')).toBeVisible()
  void openPage(<Dish />)
  // The first round leaves the page open with its refusal shown; the second can then save again
  // and close it.
  for (const refused of ['Naam likhein', undefined]) {
    await userEvent.click(page.getByRole('button', { name: 'Save' }))
    await userEvent.click(page.getByRole('button', { name: 'Wapas' }))
    endSave(refused)
    if (refused) await expect.element(page.getByText(refused)).toBeVisible()
  }
  await expect.element(page.getByText('Menu')).toBeVisible()
  expect(layers.get()).toEqual([])
})

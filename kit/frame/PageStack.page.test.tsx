import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { SearchField } from '../fields/SearchField.tsx'
import { confirm } from '../overlays/confirm.tsx'
import { openPage } from './openPage.ts'
import { useLeaveQuestion, usePage } from './PageStack.tsx'
import { showInFrame } from './showInFrame.tsx'

let unmount: () => void

beforeEach(async () => {
  unmount = showInFrame(
    <label>
      Counter <input />
    </label>,
  )
  await expect.element(page.getByLabelText('Counter')).toBeVisible()
})

afterEach(() => unmount())

function Customer({ name }: { name: string }) {
  const own = usePage<string>()
  return (
    <label>
      {name} <input onKeyDown={(event) => event.key === 'F9' && own.close(event.currentTarget.value)} />
    </label>
  )
}

function Unsaved() {
  useLeaveQuestion(() => confirm({ title: 'Band karein?', yes: 'Haan', no: 'Nahi' }))
  return <p>Unsaved</p>
}

test('a page gives its result back, and the page below keeps what was typed and the focus', async () => {
  const counter = page.getByLabelText('Counter')
  await userEvent.type(counter, 'chai')
  const answer = openPage<string>(<Customer name="Customer" />)
  await expect.element(counter).not.toBeVisible()
  await userEvent.type(page.getByLabelText('Customer'), 'Saleem{F9}')
  expect(await answer).toBe('Saleem')
  await expect.element(counter).toHaveFocus()
  await userEvent.keyboard(' patti')
  await expect.element(counter).toHaveValue('chai patti')
})

test('a search that gets the focus back is replaced by the next text', async () => {
  const search = page.getByLabelText('List')
  void openPage(<SearchField label="List" value="panadol" onChange={() => {}} />)
  await userEvent.click(search)
  void confirm({ title: 'Band karein?' })
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(search).toHaveFocus()
  expect(getSelection()?.toString()).toBe('panadol')
})

function Payment() {
  const own = usePage()
  const pay = () => {
    own.close()
    void confirm({ title: 'Print karein?' })
  }
  return (
    <label>
      Payment <input onKeyDown={({ key }) => key === 'F9' && pay()} />
    </label>
  )
}

test('a page that closes as a dialog opens has the focus go back to the page below after both', async () => {
  const counter = page.getByLabelText('Counter')
  await userEvent.click(counter)
  void openPage(<Payment />)
  await userEvent.type(page.getByLabelText('Payment'), '{F9}')
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(counter).toHaveFocus()
})

test('Escape closes the dialog first, then page after page, and a page may refuse', async () => {
  const first = openPage<string>(<Customer name="First" />)
  const second = openPage(<Unsaved />)
  await expect.element(page.getByText('Unsaved')).toBeVisible()

  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog', { name: 'Band karein?' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await expect.element(page.getByText('Unsaved')).toBeVisible()

  history.back()
  await userEvent.click(page.getByRole('button', { name: 'Haan' }))
  expect(await second).toBeUndefined()
  await expect.element(page.getByLabelText('First')).toBeVisible()
  history.back()
  expect(await first).toBeUndefined()
  await expect.element(page.getByLabelText('Counter')).toBeVisible()
})

import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '../frame/showInFrame.tsx'
import { chooseOption } from './chooseOption.tsx'

let unmount: () => void

beforeEach(() => {
  unmount = showInFrame(<button type="button">Naya</button>)
})

afterEach(() => unmount())

const options = [
  { key: 'strips', label: '9 strips' },
  { key: 'boxes', label: '9 boxes' },
]

test('Enter chooses the usual answer', async () => {
  const chosen = chooseOption({ title: 'On the shelf', options, asksForChoice: false })
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  expect(await chosen).toBe('strips')
})

test('where no answer is the usual one Enter chooses none, and the arrows lead to each', async () => {
  const chosen = chooseOption({ title: 'On the shelf', options, asksForChoice: true })
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await userEvent.keyboard('{Enter}{Enter}')
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  expect(await chosen).toBe('boxes')
})

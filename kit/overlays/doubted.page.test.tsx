import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '../frame/showInFrame.tsx'
import { doubted } from './doubted.tsx'

let unmount: () => void

beforeEach(() => {
  unmount = showInFrame(<button type="button">Save</button>)
})

afterEach(() => unmount())

test('one question follows the other, and Enter agrees only to what is usual', async () => {
  const dialog = page.getByRole('dialog')
  const short = { title: 'Stock kam hai', text: '2 bacha hai', yes: 'Haan, banayein', isUsual: true }
  const limit = { title: 'Udhaar limit', text: '500 hai', yes: 'Haan, dein' }
  const answer = doubted(short, false, limit, short)
  await expect.element(dialog).toHaveTextContent('2 bacha hai')
  await userEvent.keyboard('{Enter}')
  await expect.element(dialog).toHaveTextContent('500 hai')
  await userEvent.keyboard('{Enter}')
  expect(await answer).toBe('Udhaar limit')
  expect(await doubted(false)).toBeUndefined()
})

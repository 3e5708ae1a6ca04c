import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '../frame/showInFrame.tsx'
import { doubted } from './doubted.tsx'

let unmount: () => void

beforeEach(() => {
  unmount = showInFrame(<button type="button">Save</button>)
})

afterEach(() => unmount())

const loss = { title: 'Khareed se kam qeemat!', text: 'Rate 1,270, khareed 12,000', yes: 'Haan, bechein' }
const short = {
  title: 'Stock kam hai',
  text: '2 bacha hai',
  yes: 'Haan, banayein',
  field: 'Miqdar likhein',
  isUsual: true,
}
const dialog = page.getByRole('dialog')

test('one dialog tells all that looks mistyped, and Enter agrees only where all of it is usual', async () => {
  const answer = doubted(false, short, undefined, loss)
  await expect.element(dialog).toHaveTextContent(/Stock kam hai.*2 bacha hai.*Khareed se kam qeemat!.*12,000/s)
  await userEvent.keyboard('{Enter}')
  expect(await answer).toBe('Miqdar likhein')
  const usual = doubted(short)
  await expect.element(dialog).toHaveTextContent('2 bacha hai')
  await userEvent.keyboard('{Enter}')
  expect(await usual).toBeUndefined()
})

test('what the user means is remembered, and a single doubt has a button of its own', async () => {
  const meant: string[] = []
  const answer = doubted({ ...loss, agreed: () => meant.push(loss.title) })
  await dialog.getByRole('button', { name: 'Haan, bechein' }).click()
  expect([await answer, meant]).toEqual([undefined, [loss.title]])
  expect(await doubted(false)).toBeUndefined()
})

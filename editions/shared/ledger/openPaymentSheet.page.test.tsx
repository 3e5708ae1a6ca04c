import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { backWays, openPaymentSheet } from './openPaymentSheet.tsx'

let unmount: () => void

beforeEach(() => {
  unmount = showInFrame(<button type="button">Wasooli</button>)
})

afterEach(() => unmount())

test.each([
  ['a button for payments', undefined, 200],
  ['a button that gives it back', true, -200],
])('what is typed for who has an advance goes the way of %s', async (_button, beginsWithBack, amount) => {
  const save = async (typed: { amount: number }) => typed.amount
  const paid = openPaymentSheet({ title: 'Ali', due: -500, back: backWays.cust, beginsWithBack, methods: [], save })
  await expect.poll(() => document.activeElement?.tagName).toBe('INPUT')
  await userEvent.keyboard('200{Control>}s{/Control}')
  expect(await paid).toBe(amount)
})

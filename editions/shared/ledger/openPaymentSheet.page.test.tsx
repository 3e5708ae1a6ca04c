import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showInFrame } from '#kit/frame/showInFrame.tsx'
import { backWays, openPaymentSheet } from './openPaymentSheet.tsx'

let unmount: () => void

beforeEach(() => {
  unmount = showInFrame(<button type="button">Wasooli</button>)
})

afterEach(() => unmount())

test('what is typed for who has an advance is another payment, unless it is said to go back', async () => {
  const save = async (typed: { amount: number }) => typed.amount
  for (const amount of [200, -200]) {
    const paid = openPaymentSheet({ title: 'Ali', due: -500, back: backWays.cust, methods: [], save })
    if (amount < 0) await page.getByRole('button', { name: 'Advance wapas diya' }).click()
    await expect.poll(() => document.activeElement?.tagName).toBe('INPUT')
    await userEvent.keyboard('200{Control>}s{/Control}')
    expect(await paid).toBe(amount)
  }
})

import { expect, it } from 'vitest'
import { killWhileSelling } from './killWhileSelling.ts'

it('keeps every sale whole when the browser is killed in the middle', async () => {
  const { sales, faults } = await killWhileSelling(3)
  expect(faults).toEqual([])
  expect(sales).toBeGreaterThanOrEqual(3)
})

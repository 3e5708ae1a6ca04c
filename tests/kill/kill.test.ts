import { expect, it } from 'vitest'
import { businessTypes } from '#core/kinds.ts'
import { killWhileSelling } from './killWhileSelling.ts'

it('keeps every sale of every kind whole when the browser is killed in the middle', async () => {
  const { sales, faults } = await killWhileSelling(3)
  expect(faults).toEqual([])
  expect(sales).toBeGreaterThanOrEqual(3 * businessTypes.length)
}, 900_000)

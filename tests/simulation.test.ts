import { expect, test, vi } from 'vitest'
import { simulate } from './simulation/simulate.ts'

/** `npm run simulate` tries as many more as one likes. */
const seeds = 60

test('whatever happens between the devices, in the end all hold the same, and it adds up', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  for (let seed = 1; seed <= seeds; seed++)
    expect({ seed, problems: await simulate(seed) }).toEqual({ seed, problems: [] })
})

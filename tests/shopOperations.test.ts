import fc from 'fast-check'
import { expect, test } from 'vitest'
import { counterSteps } from './shopWorld/counterSteps.ts'
import { invariants } from './shopWorld/invariants.ts'
import { openWorld, type Step } from './shopWorld/world.ts'

/** TALLIVO_RUNS=10000 tries that many sequences, TALLIVO_SEED=7 others. */
const numRuns = Number(process.env.TALLIVO_RUNS ?? 150)
const seed = Number(process.env.TALLIVO_SEED ?? 20260115)

const steps: Record<string, Step> = { ...counterSteps }

const sequence = fc.array(
  fc.record({
    step: fc.constantFrom(...Object.keys(steps)),
    choices: fc.array(fc.nat(999), { minLength: 10, maxLength: 10 }),
    hours: fc.nat(20),
  }),
  { minLength: 1, maxLength: 14 },
)

test('whatever a shopkeeper does in whatever order, stock, khata, drawer and profit agree', () => {
  const run = fc.property(sequence, (taken) => {
    const world = openWorld()
    try {
      for (const { step, choices, hours } of taken) {
        world.wait(hours)
        steps[step](world, choices)
      }
      expect(invariants.flatMap((check) => check(world))).toEqual([])
    } finally {
      world.shop.store.close()
    }
  })
  fc.assert(run, { numRuns, seed })
})

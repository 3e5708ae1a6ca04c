import fc from 'fast-check'
import { counterSteps } from './counterSteps.ts'
import { drawerIsTakenAndPaidBack, invariants } from './invariants.ts'
import { stockSteps } from './stockSteps.ts'
import { openWorld, type Step } from './world.ts'

/** What may happen together. Whether it keeps to the drawer: a deleted purchase changes days that are long closed. */
export const plays = {
  'at the counter': { steps: counterSteps, isDrawerKept: true },
  'in the whole shop': { steps: { ...counterSteps, ...stockSteps }, isDrawerKept: false },
} satisfies Record<string, Play>

interface Play {
  steps: Record<string, Step>
  isDrawerKept: boolean
}

const choice = fc.nat(999)

/** Lets users do anything in any order, many times over, and throws the shortest sequence that breaks the books. */
export function checkSequences({ steps, isDrawerKept }: Play, runs: number, seed: number): void {
  const step = fc.record({
    name: fc.constantFrom(...Object.keys(steps)),
    choices: fc.array(choice, { minLength: 10, maxLength: 10 }),
    hours: fc.nat(20),
    isTwice: fc.boolean(),
  })
  const property = fc.property(fc.array(step, { minLength: 1, maxLength: 20 }), (sequence) => {
    const { world, wait, evenings, close } = openWorld()
    try {
      for (const { name, choices, hours, isTwice } of sequence) {
        wait(hours)
        const press = steps[name](world, choices)
        press?.()
        if (isTwice) press?.()
      }
      const problems = invariants.flatMap((check) => check(world))
      if (isDrawerKept) problems.push(...drawerIsTakenAndPaidBack(world, evenings()))
      if (problems.length > 0) throw new Error(problems.join('\n'))
    } finally {
      close()
    }
  })
  fc.assert(property, { numRuns: runs, seed })
}

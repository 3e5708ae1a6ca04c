import { deepStrictEqual } from 'node:assert'
import fc from 'fast-check'
import { bookSteps } from './bookSteps.ts'
import { problemsOf } from './invariants.ts'
import { saleSteps } from './saleSteps.ts'
import { type Coverage, choicesFrom, openWorld, type World } from './world.ts'

const steps = { ...saleSteps, ...bookSteps }
type StepName = keyof typeof steps

/** The saves that answer an id, and what deletes such a record again. */
const deletions = {
  saveTicket: 'deleteTicket',
  saveGroup: 'deleteGroup',
  saveDocument: 'deleteDocument',
  saveHotelVoucher: 'deleteDocument',
  savePosSale: 'returnPosSale',
  saveClientDetails: 'deleteClient',
  saveSupplier: 'deleteSupplier',
  paySupplier: 'deleteSupplierPayment',
  saveJournal: 'deleteEntryVoucher',
  saveExpense: 'deleteExpense',
  saveForexDeal: 'deleteForexDeal',
} as const

/** Something must be there before it can be paid or deleted, so these come up more often. */
const frequent: StepName[] = [
  'deleteTicket',
  'createAccount',
  'saveTicket',
  'saveDocument',
  'savePosSale',
  'receivePartyPayment',
  'saveJournal',
  'backUp',
]
const names = [...(Object.keys(steps) as StepName[]), ...frequent, ...frequent]

const numbers = fc.noBias(fc.array(fc.nat(999), { minLength: 24, maxLength: 24 }))

const step = fc.record({
  name: fc.noBias(fc.constantFrom(...names)),
  numbers,
  hours: fc.nat(20),
  press: fc.noBias(fc.constantFrom('once', 'once', 'once', 'twice', 'twice', 'and delete')),
})

/** Every sequence starts in an agency that has been at work, so that its first steps already meet paid bills. */
const opening: StepName[] = [
  'saveSupplier',
  'saveClient',
  'saveInventoryItem',
  'savePosSale',
  'savePosSale',
  'saveTicket',
  'saveDocument',
  'receivePartyPayment',
  'saveClient',
]

function saveAndDelete(world: World, name: keyof typeof deletions, numbers: number[]): void {
  const before = world.agency.balances()
  const id = steps[name](world, choicesFrom(world, numbers, true))()
  // nobody goes with money in his khata
  if (typeof id === 'string' && name === 'saveSupplier') world.do.saveSupplier({ opening_payable: 0 }, id)
  if (typeof id === 'string') world.do[deletions[name]](id)
  deepStrictEqual(world.agency.balances(), before, `${name} and its deletion have moved a balance.`)
}

/** Lets the agency do anything in any order, many times over, and throws the shortest sequence that breaks its books. */
export function checkAgencySequences(runs: number, seed: number): Coverage {
  const coverage: Coverage = { tried: new Set(), accepted: new Set() }
  const sequences = fc.array(step, { minLength: 1, maxLength: 40, size: 'max' })
  const property = fc.property(fc.tuple(...opening.map(() => numbers)), fc.noBias(sequences), (first, sequence) => {
    const world = openWorld(coverage)
    try {
      for (const [at, name] of opening.entries()) {
        world.agency.source.time += 1000
        steps[name](world, choicesFrom(world, first[at], true))()
      }
      for (const { name, numbers, hours, press } of sequence) {
        world.agency.source.time += 1000 + hours * 3_600_000
        if (press === 'and delete' && name in deletions) saveAndDelete(world, name as keyof typeof deletions, numbers)
        else {
          const run = steps[name](world, choicesFrom(world, numbers))
          run()
          if (press === 'twice') run()
        }
      }
      const problems = problemsOf(world)
      if (problems.length > 0) throw new Error(problems.join('\n'))
    } finally {
      world.agency.store.close()
    }
  })
  fc.assert(property, { numRuns: runs, seed })
  return coverage
}

import { expect, test } from 'vitest'
import { policyLines, policyViolations, readReturnPolicy } from './returnPolicy.ts'

test('the return policy speaks against late and discounted bills', () => {
  const policy = readReturnPolicy({ returnDays: 15.9, noReturnOnSale: true, needTag: false, categories: [' ', 'Kids'] })
  expect(policyLines(policy)).toEqual([
    'Exchange sirf 15 din ke andar',
    'Sale / offer wale maal par exchange nahi',
    'Cash refund nahi - Credit Note milega',
  ])
  expect(policy.categories).toEqual(['Kids'])
  const days = 86_400_000
  const objections = (age: number, discountAmount: number) =>
    policyViolations(policy, { timestamp: 0, discountAmount }, age).length
  expect([objections(15 * days, 0), objections(15 * days + 1, 0), objections(16 * days, 5)]).toEqual([0, 1, 2])
})

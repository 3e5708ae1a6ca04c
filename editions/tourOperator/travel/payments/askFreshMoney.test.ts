import { expect, test, vi } from 'vitest'
import { pageOf, testAgency } from '../../testAgency.ts'
import { freshMoney, freshPayout } from './askFreshMoney.ts'

const choose = vi.hoisted(() => vi.fn())
vi.mock('#kit/overlays/chooseOption.tsx', () => ({ chooseOption: choose }))

test.each([
  ['the whole price', 50_000, 'advance', 20_000],
  ['the whole price', 50_000, 'cash', 50_000],
  ['what the advance leaves open', 20_000, undefined, 20_000],
  ['nothing', 0, undefined, 0],
])('30,000 are paid in advance for a ticket of 50,000, and %s is typed: %d, "%s"', async (_, typed, chosen, fresh) => {
  const agency = testAgency()
  const id = agency.addParty('Noor')
  agency.do.receivePartyPayment(id, { amount: 30_000 })
  choose.mockReset().mockResolvedValue(chosen)
  expect(await freshMoney(await pageOf(agency), id, 50_000, typed)).toBe(fresh)
  expect(choose).toHaveBeenCalledTimes(chosen ? 1 : 0)
})

test('who goes back from the question keeps his form', async () => {
  const agency = testAgency()
  const id = agency.addParty('Noor')
  agency.do.receivePartyPayment(id, { amount: 30_000 })
  choose.mockReset().mockResolvedValue(undefined)
  await expect(freshMoney(await pageOf(agency), id, 50_000, 50_000)).rejects.toThrow('Batayein')
})

test.each([
  [50_000, 'advance', 20_000],
  [50_000, 'cash', 50_000],
  [20_000, undefined, 20_000],
])('a supplier was paid 30,000 before; of %d typed beside goods for 50,000, "%s", he gets %d', async (...row) => {
  const [typed, chosen, fresh] = row
  const agency = testAgency()
  const id = agency.addSupplier('Zong')
  agency.do.paySupplier(id, { amount: 30_000 })
  choose.mockReset().mockResolvedValue(chosen)
  expect(await freshPayout(await pageOf(agency), id, 50_000, typed)).toBe(fresh)
})

import { expect, test } from 'vitest'
import { pageOf, testAgency } from '../testAgency.ts'
import { linesOwedToNobody, priceDoubts, type Sold } from './priceDoubts.ts'

const ticket: Sold = { name: 'ALI', sale: 90_000, cost: 0, field: 'Purchase Price' }
const noCost = 'Khareed qeemat nahi likhi'
const loss = 'Khareed se kam qeemat!'

test.each<[string, Sold[], number | undefined, string[]]>([
  ['a ticket without its cost', [ticket], undefined, [noCost]],
  ['a ticket with its cost', [{ ...ticket, cost: 85_000 }], undefined, []],
  ['one that has lost a digit', [{ ...ticket, sale: 9000, cost: 85_000 }], undefined, [loss]],
  ['a free one', [{ ...ticket, sale: 0 }], undefined, []],
  ['a stored one with a new price', [{ ...ticket, isStored: true }], 80_000, []],
  ['a passenger who joins a stored invoice', [{ ...ticket, isStored: true, cost: 85_000 }, ticket], 90_000, [noCost]],
])('%s', async (_, sold, before, titles) => {
  const doubts = priceDoubts(await pageOf(testAgency()), sold, before)
  expect(doubts.map(({ title }) => title)).toEqual(titles)
})

test('a loss on a stored ticket is not told to who may not see its cost, but what he adds needs its own', async () => {
  const agency = testAgency()
  agency.do.setMdPassword('digest')
  agency.workWith('tickets:e')
  const sold = [{ ...ticket, sale: 10, cost: 85_000, isStored: true }, ticket]
  const doubts = priceDoubts(await pageOf(agency), sold, 90_000)
  expect(doubts.map(({ title, text }) => [title, text.includes('85')])).toEqual([[noCost, false]])
})

test('a service of the agency’s own is asked about once, and Enter agrees', async () => {
  const shop = await pageOf(testAgency())
  const doubt = (name: string) => priceDoubts(shop, [{ ...ticket, name, isOwn: true }])[0]
  expect(doubt('Visa form')).toMatchObject({ isUsual: true })
  doubt('Visa form').agreed?.()
  expect([doubt('Visa form'), doubt('Photos')]).toMatchObject([undefined, { isUsual: true }])
})

test('a cost without a supplier is asked about, unless it was stored without one', () => {
  const line = { cat: 'hotel', sup: '', buy: 15_020, sell: 22_530, desc: '', detail: '', qty: 1, rate: '' }
  const cases = [[], [line], [{ ...line, sup: 'haram' }], [{ ...line, buy: 15 }]]
  expect(cases.map((stored) => !!linesOwedToNobody([line], stored))).toEqual([true, false, true, true])
  expect(linesOwedToNobody([{ ...line, sup: 'haram' }])).toBeUndefined()
})

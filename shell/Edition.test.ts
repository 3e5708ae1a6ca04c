import { expect, test } from 'vitest'
import { type Edition, type Editions, editionWithAddOns } from './Edition.ts'

const screen = () => async () => () => null
const edition = (own: Partial<Edition>): Edition => ({ home: screen(), ...own })

const computer = edition({ records: { sale: screen() }, closingPage: screen() })
const mobile = edition({
  records: { sale: screen(), product: screen() },
  shopCopy: () => undefined,
  closingPage: screen(),
})
const editions = { computer, mobile } as Editions

test('an add-on module brings what the shop lacks and replaces nothing of its own', () => {
  const joined = editionWithAddOns(editions, 'computer', ['mobile', 'unknown'])
  expect(joined.records).toEqual({ sale: computer.records?.sale, product: mobile.records?.product })
  expect(joined.home).toBe(computer.home)
  expect(joined.shopCopy).toBe(mobile.shopCopy)
  expect(joined.closingPage).toBe(computer.closingPage)
})

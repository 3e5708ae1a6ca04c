import { expect, test, vi } from 'vitest'
import { askToUseAdvance } from '#editions/shopTemplate/counter/askToUseAdvance.ts'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { hardwareData } from './data.ts'
import { hardware } from './kind.ts'

vi.mock('#kit/overlays/chooseOption.tsx')

test.each([
  ['a customer', ''],
  ['a thekedar, who buys on udhaar else', 'thekedar'],
])('an Enter too many does not undo "Cash" for %s', async (_who, kind) => {
  const { books } = await testBooks(hardware, hardwareData)
  await books.db.addCustomer('cust_rafiq', { name: 'Rafiq', kind, opening: -1000 })
  await askToUseAdvance(books, { cust: 'cust_rafiq', method: 'cash', given: '', paidNow: '' }, 300)
  expect(chooseOption).toHaveBeenLastCalledWith(expect.objectContaining({ asksForChoice: true }))
})

test.each([
  { method: 'udhaar', given: '', paidNow: '5.000?' },
  { method: 'cash', given: '5.000?', paidNow: '' },
])('what may be 5000 or 5 saves no bill, also while its field is hidden: %o', async (typed) => {
  const { books } = await testBooks(hardware, hardwareData)
  expect(await askToUseAdvance(books, { cust: '', ...typed }, 13_000)).toBeUndefined()
  expect(await askToUseAdvance(books, { cust: '', ...typed, method: 'card' }, 13_000)).toEqual({})
})

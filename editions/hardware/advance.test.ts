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

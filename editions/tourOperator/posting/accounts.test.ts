import { expect, test } from 'vitest'
import { testAgency } from '../testAgency.ts'
import { findAccount } from './accounts.ts'
import { liquidityBalance } from './balances.ts'

const bank = { code: '1003', name: 'Meezan', head: 'Assets', nature: 'Dr', l2: 'v:bank' } as const

test('an own account opens against the capital, on the side of its nature', () => {
  const agency = testAgency()
  agency.do.createAccount({ ...bank, opening: 9_000 })
  agency.do.createAccount({
    code: '2100',
    name: 'Loan',
    head: 'Liabilities',
    nature: 'Cr',
    l2: 'v:oli',
    opening: 4_000,
  })
  expect(agency.balances()).toEqual({ 1003: 9_000, 2100: -4_000, 3001: -5_000 })
  expect(agency.tx(liquidityBalance)).toBe(9_000)
})

test.each([
  [{ code: '1002' }, /duplicate/],
  [{ code: '10|3' }, /4 hindson/],
  [{ code: '1300a' }, /4 hindson/],
  [{ code: '1301' }, /1003 se 1099/],
  [{ l2: 'v:oas' }, /1003 se 1099/],
])('the code of a new account is refused: %o', (change, reason) => {
  expect(testAgency().do.createAccount({ ...bank, ...change })).toEqual({ refused: expect.stringMatching(reason) })
})

test('only an own account without lines, and only an empty head, can be deleted', () => {
  const agency = testAgency()
  const head = agency.do.addAccountHead({ head: 'Expenses', level: 2, name: 'Branch', parent: 'v:exp' })
  agency.do.createAccount({ code: '5100', name: 'Tea', head: 'Expenses', nature: 'Dr', l2: head })
  const rows = [
    { acc: '5100', desc: '', dr: 50, cr: 0 },
    { acc: '5100', desc: '', dr: 0, cr: 50 },
  ]
  const voucher = agency.do.saveJournal({ type: 'JV', rows })
  expect([agency.do.deleteAccount('1001'), agency.do.deleteAccount('5100'), agency.do.deleteAccountHead(head)]).toEqual(
    [
      { refused: 'Default account delete nahi ho sakta.' },
      { refused: 'Is account mein entries hain — delete nahi ho sakta.' },
      { refused: 'Pehle is head ke andar wale accounts / sub heads delete karein.' },
    ],
  )
  agency.do.deleteEntryVoucher(voucher)
  expect([agency.do.deleteAccount('5100'), agency.do.deleteAccountHead(head)]).toEqual([undefined, undefined])
  expect(agency.tx((tx) => findAccount(tx, '5100'))).toBeUndefined()
})

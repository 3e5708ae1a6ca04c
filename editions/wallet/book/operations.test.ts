/*
 * Runs the wallet's operations against a test shop and checks what they refuse, what they store
 * and whether the money adds up. The first three tests walk through fixed cases: forbidden values,
 * closed days and the deletion of accounts. The last one plays random sequences of work and
 * compares the tallies with the profit and with the account statements. Time stands still unless a
 * test moves `shop.source.time`, on which the day of an entry and the closing depend.
 */
import fc from 'fast-check'
import { expect, it } from 'vitest'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { talliesOf, tally, wrongTallies } from '#core/database/documents/tallies.ts'
import { isRefused } from '#core/database/refusal.ts'
import { testShop } from '#core/database/testShop.ts'
import { dayKey } from '#core/formats/dates.ts'
import { chargesTables } from '#editions/shared/wallet/chargesTable.ts'
import { closedDayText } from '#editions/shared/wallet/walletClosing.ts'
import { walletTallies, walletTxKinds, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { accountStatement } from '../accounts/accountStatement.ts'
import { walletAccounts } from '../accounts/walletAccount.ts'
import { walletData } from '../data.ts'
import { testBook } from './testBook.ts'
import { summarizeWalletTx } from './walletTotals.ts'
import type { WalletTxValues } from './walletTxProblem.ts'

/**
 * A new shop with two accounts, a and b, that open with nothing in them. `today` is a function
 * because the tests move the clock, and `close` shuts whichever day the clock is on.
 */
function agent() {
  const shop = testShop(walletData)
  for (const uid of ['a', 'b']) shop.do.addWalletAccount(uid, { name: uid })
  const today = () => dayKey(shop.source.time)
  const close = () => shop.do.closeWalletDay({ day: today(), expected: 0, counted: 0, note: '' })
  return { ...shop, today, close, txs: () => shop.tx((tx) => liveDocs(tx, walletTxs)) }
}

/**
 * With no cost or commission, its profit is the charges: 20.
 */
const sale = { type: 'sale', accountId: 'a', amount: 1000, charges: 20 }

// Each row is laid over the sale above. The refused CNIC has 5 + 7 = 12 digits, one short; with
// the last `-1` it passes. A load passes without any, even though the table asks for one.
it.each<[Partial<WalletTxValues>, string | undefined]>([
  [{ amount: Number.NaN }, 'Raqam (amount) likhein.'],
  [{ udhaar: 5 }, 'Udhaar ke liye customer ka naam ya mobile likhein.'],
  [{ type: 'bill', cnic: '36302-1234567' }, 'Customer ka CNIC (13 hindsay) likhein.'],
  [{ cnic: '36302-1234567-1' }, undefined],
  [{ type: 'load' }, undefined],
  [{ type: 'load', accountId: 'gone' }, 'Ye account ab list mein nahi. Doosra account chunein.'],
  [{ type: 'self', toAccountId: 'a' }, 'Dono taraf ek hi account hai.'],
  [{ type: 'wasooli' }, 'Customer ka naam ya mobile likhein.'],
])('where a CNIC is required, %o answers %s, and is stored at most once', (values, refused) => {
  const shop = agent()
  shop.do.upsertDoc(chargesTables.write({ cnicRequired: true }))
  // Both presses send the same id and must get the same answer. `Object` lets `refused` be read
  // from an entry as well as from a refusal.
  for (const _press of [1, 2]) expect(Object(shop.do.addWalletTx('x', { ...sale, ...values })).refused).toBe(refused)
  expect(shop.txs()).toHaveLength(refused ? 0 : 1)
})

it('a closed day takes no entry and changes none until it is reopened or the lock is off', () => {
  const shop = agent()
  const day = shop.today()
  shop.do.addWalletTx('x', sale)
  shop.close()
  // A moment after the closing but on the same day, so the new entry falls on a closed day.
  shop.source.time += 1
  expect(shop.do.addWalletTx('y', sale)).toEqual({ refused: closedDayText })
  // One day in milliseconds. The new day is open and takes y, while x stays locked because the
  // lock goes by the day of the entry.
  shop.source.time += 86_400_000
  expect(shop.do.addWalletTx('y', sale).profit).toBe(20)
  expect(shop.do.editWalletTx('x', { charges: 30 })).toEqual({ refused: closedDayText })
  expect(shop.do.deleteWalletTx('x')).toEqual({ refused: closedDayText })
  // The remembered day is opened; `shop.today()` would by now name the next one.
  shop.do.reopenWalletDay(day)
  expect(shop.do.editWalletTx('x', { charges: 30 }).profit).toBe(30)
  // Closes the second day, the one y is on. With the lock turned off, y can be deleted all the
  // same.
  shop.close()
  shop.do.upsertDoc(chargesTables.write({ lockClosedDays: false }))
  shop.do.deleteWalletTx('y')
  // The answer names the deletion and not the closed day, because the entry is looked up before
  // the lock.
  expect(shop.do.editWalletTx('y', { note: 'late' })).toEqual({ refused: 'Ye transaction delete ho chuki hai.' })
})

it('an account goes only when it holds nothing', () => {
  const shop = agent()
  shop.do.editWalletAccount('a', { openingBalance: 47_500 })
  // The sale takes 1,000 out of a: 47,500 - 1,000 = 46,500, the sum that the refusal must name.
  shop.do.addWalletTx('x', { ...sale, charges: 0 })
  expect(shop.do.deleteWalletAccount('a')).toMatchObject({ refused: expect.stringContaining('46,500') })
  // Moves all that is left to b, so a stands at 0 and can be deleted.
  shop.do.addWalletTx('y', { type: 'self', accountId: 'a', toAccountId: 'b', amount: 46_500 })
  shop.do.deleteWalletAccount('a')
  const accounts = () => shop.tx((tx) => liveDocs(tx, walletAccounts)).map(({ uid }) => uid)
  expect(accounts()).toEqual(['b'])
  // the money that had left it is in it again
  shop.do.deleteWalletTx('y')
  // Undoing the transfer puts 46,500 back into a deleted account, and the same operation restores
  // that account. Sorted because the order does not matter here.
  expect(accounts().sort()).toEqual(['a', 'b'])
})

/**
 * Only eight ids for up to 50 steps, so edits and deletions often meet an existing entry and ids
 * are added twice. `add` stands three times to be picked more often. Amounts are made as whole
 * paisas, up to 9,000.00, and two of the phones are one number written in two ways.
 */
const step = fc.record({
  action: fc.constantFrom('add', 'add', 'add', 'edit', 'delete', 'close', 'reopen', 'tomorrow'),
  uid: fc.constantFrom(...'pqrstuvw'),
  type: fc.constantFrom(...walletTxKinds),
  accountId: fc.constantFrom('a', 'b', 'cash'),
  amount: fc.integer({ min: 0, max: 900_000 }).map((paisas) => paisas / 100),
  fee: fc.nat(50),
  phone: fc.constantFrom('', '0300-1112223', '+923001112223', '03217654321'),
})

it('after random work the money in hand and on udhaar is the profit and what the owner put in', () => {
  fc.assert(
    fc.property(fc.array(step, { minLength: 20, maxLength: 50 }), (steps) => {
      // Each run starts with an empty shop, so a failing sequence can be replayed alone.
      const shop = agent()
      for (const { action, uid, fee, ...typed } of steps) {
        const sends = ['sale', 'transfer', 'bill', 'load'].includes(typed.type)
        // Sets only the figures that suit the type. A sale with a fee of 7 gets charges 7, cost 7,
        // commission 3.5 and the whole amount on udhaar; with a fee of 8 nothing is owed. A self
        // transfer goes to b, so one from b is refused for having the same account twice.
        const values = {
          ...typed,
          toAccountId: typed.type === 'self' ? 'b' : '',
          charges: sends || typed.type === 'buy' ? fee : 0,
          cost: ['self', 'purchase'].includes(typed.type) || sends ? fee : 0,
          commission: sends ? fee / 2 : 0,
          udhaar: sends && fee % 2 ? typed.amount : 0,
        }
        const before = shop.txs()
        // A table of functions, so only the picked action runs.
        const answer = {
          add: () => shop.do.addWalletTx(uid, values),
          edit: () => shop.do.editWalletTx(uid, values),
          delete: () => shop.do.deleteWalletTx(uid),
          close: shop.close,
          reopen: () => shop.do.reopenWalletDay(shop.today()),
          tomorrow: () => (shop.source.time += 86_400_000),
        }[action]()
        // A refused step must leave the entries exactly as they were.
        if (isRefused(answer)) expect(shop.txs()).toEqual(before)
      }
      const sumOf = (book: string) => [...shop.tx((tx) => talliesOf(tx, book)).values()].reduce((a, b) => a + b, 0)
      const { profit, byType } = summarizeWalletTx(shop.txs())
      // Money in the accounts and the drawer plus what customers owe has two sources: the profit,
      // and the cash the owner put in less what was taken out. Without any cash entry the second
      // is 0. Compared closely and not exactly, since these are sums of decimals.
      expect(sumOf(walletTallies.moved) + sumOf(walletTallies.owed)).toBeCloseTo(
        profit + (byType.get('cash')?.amount ?? 0),
      )
      expect(shop.tx(wrongTallies)).toEqual([])
      // a statement of the last day ends on the balance, whatever came before it
      const book = testBook(
        shop.tx((tx) => liveDocs(tx, walletAccounts)),
        shop.txs(),
      )
      for (const id of ['a', 'b', 'cash']) {
        // The range begins before the first entry and the accounts opened with nothing, so walking
        // back over all rows must end at 0. The closing must match the tally, which the operations
        // kept up step by step.
        const { opening, closing } = accountStatement(book, id, { start: 0, end: shop.source.time })
        expect(opening).toBeCloseTo(0)
        expect(closing).toBeCloseTo(shop.tx((tx) => tally(tx, walletTallies.moved, id)))
      }
    }),
    { numRuns: 40 },
  )
})

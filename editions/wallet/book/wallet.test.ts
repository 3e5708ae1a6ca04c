/*
 * Checks the wallet's rules on small books in memory: balances, printed ids, customers and their
 * khata, day totals, charges, slips and titles. Partial transactions and accounts first go through
 * their family's own read, so that a case names just the fields it is about. Where a case needs a
 * book, testBook builds it from these documents and the functions under test read from it. The
 * books shared by several cases are read and not changed, so the order of the cases does not
 * matter.
 */
import { describe, expect, it } from 'vitest'
import type { DocFamily } from '#core/database/documents/docFamily.ts'
import {
  chargesFor,
  chargesTables,
  defaultChargePlan,
  defaultChargesTable,
  nextSlab,
  quoteCharges,
} from '#editions/shared/wallet/chargesTable.ts'
import { type WalletTx, walletProfit, walletTxs, walletTxTitle } from '#editions/shared/wallet/walletTx.ts'
import { type WalletAccount, walletAccounts } from '../accounts/walletAccount.ts'
import {
  customerByPhoneOrName,
  khataFor,
  remainingUdhaar,
  udhaarReceivable,
  walletCustomers,
} from '../customers/walletCustomer.ts'
import { walletSlipText } from '../slips/walletSlipText.ts'
import { testBook } from './testBook.ts'
import { accountsTotal, balanceAt, balanceWithout, findTid, lowBalanceAccounts, transactionsOf } from './walletBook.ts'
import { summarizeWalletTx } from './walletTotals.ts'

/**
 * The 9 counts: a transaction without a createdAt is expected to stand at that moment, and the
 * test of earlier balances relies on it.
 */
const read = <V>(family: DocFamily<V>, uid: string, data: Partial<V> = {}) =>
  family.read({ collection: '', uid, updatedAt: 9, data: { ...data } })
/**
 * A new id keeps transactions of one book apart; those that a test looks up again bring their own
 * uid.
 */
const tx = (values: Partial<WalletTx>) => read(walletTxs, values.uid ?? walletTxs.newId(), values)
const account = (uid: string, values: Partial<WalletAccount> = {}) => read(walletAccounts, uid, values)

describe('the balances', () => {
  const money = { accountId: 'a', amount: 5000, charges: 100, cost: 10, commission: 5 }
  // The figures are the balance of a, the cash in hand, the balance of b and the profit. In the
  // sale, a gives 5000 and the cost of 10 and gets the commission of 5, so -5005; the cash gets
  // 5000 + 100 less the 1000 still owed, so 4100; the profit is 100 - 10 + 5 = 95. A load without
  // an account moves no balance but still earns its commission, and a type that is not known moves
  // nothing.
  it.each<[Partial<WalletTx>, number, number, number, number]>([
    [{ type: 'sale', ...money, udhaar: 1000 }, -5005, 4100, 0, 95],
    [{ type: 'buy', ...money }, 4995, -4900, 0, 95],
    [{ type: 'load', accountId: '', amount: 200, commission: 5 }, 0, 0, 0, 5],
    [{ type: 'purchase', ...money }, 5000, -5010, 0, -10],
    [{ type: 'cash', amount: -300 }, 0, -300, 0, 0],
    [{ type: 'self', accountId: 'a', toAccountId: 'b', amount: 500, cost: 7 }, -507, 0, 500, -7],
    [{ type: 'self', accountId: 'cash', toAccountId: 'b', amount: 500 }, 0, -500, 500, 0],
    [{ type: 'wasooli', accountId: 'a', amount: 50 }, 50, 0, 0, 0],
    [{ type: 'commission', amount: 50 }, 0, 50, 0, 50],
    [{ type: 'expense', accountId: 'a', amount: 50 }, -50, 0, 0, -50],
    [{ type: 'other', accountId: 'a', amount: 50 }, 0, 0, 0, 0],
  ])('after %o', (values, a, cash, b, profit) => {
    const moved = tx(values)
    const book = testBook([account('a'), account('b')], [moved])
    // balanceOf is handed over without its book, which works because it uses no "this" and ignores
    // the index that map adds.
    expect(['a', 'cash', 'b'].map(book.balanceOf)).toEqual([a, cash, b])
    // The accounts open at 0, so without the only transaction each must be back at 0. This holds
    // the tallies and walletEffectOn together: the balance comes from the first, and what is taken
    // off comes from the second.
    expect(['a', 'cash', 'b'].map((id) => balanceWithout(book, id, moved.uid))).toEqual([0, 0, 0])
    expect(walletProfit(moved)).toBe(profit)
  })

  it('start from the opening figures and can be asked for an earlier moment', () => {
    // The cash account only gives the opening cash and the meta one is left out, so neither is
    // listed and the 999 may appear in no sum. Account a holds 50 under an alert of 60, which
    // makes it the one low account.
    const accounts = [
      account('cash', { openingBalance: 100 }),
      account('a', { openingBalance: 50, lowAlert: 60 }),
      account('old', { active: false, name: 'A' }),
      account('meta', { kind: 'meta', openingBalance: 999 }),
    ]
    const txs = [
      tx({ uid: '1', type: 'wasooli', amount: 7, createdAt: 10 }),
      tx({ uid: '2', type: 'wasooli', amount: 5 }),
    ]
    const book = testBook(accounts, txs)
    expect(book.accounts.map(({ uid }) => uid)).toEqual(['a', 'old'])
    // Cash now holds 100 + 7 + 5 = 112. The 7 came at 10 and the 5 counts as made at 9, so the
    // balance at 9 takes back only the 7, giving 105, and the balance at 8 takes back both, giving
    // 100.
    expect([balanceAt(book, 'cash', 8), balanceAt(book, 'cash', 9), book.balanceOf('cash')]).toEqual([100, 105, 112])
    expect([
      accountsTotal(book),
      lowBalanceAccounts(book).length,
      transactionsOf(book, 'cash', { start: 0, end: 99 }).length,
    ]).toEqual([50, 1, 2])
  })
})

it('finds a printed id that was used before, but not that of the edited transaction', () => {
  const book = testBook([], [tx({ uid: '1', tid: 'AB12' }), tx({ uid: '2' })])
  expect(findTid(book, ' ab12')?.uid).toBe('1')
  // With its own uid left out, an edited transaction does not meet its own id as a duplicate.
  expect(findTid(book, 'AB12', '1')).toBeUndefined()
  // Transaction 2 was given no printed id; if an empty search found it, entries without an id
  // would count as repeats of each other.
  expect(findTid(book, '')).toBeUndefined()
})

it('gathers a customer by phone, however it was typed, and by name', () => {
  const book = testBook(
    [],
    [
      tx({ createdAt: 3, phone: '0300-1234567', customerName: 'Ali', udhaar: 500, amount: 900 }),
      tx({ createdAt: 2, phone: '+92 300 1234567', type: 'wasooli', amount: 100 }),
      tx({ createdAt: 1, customerName: 'umar ', type: 'wasooli', amount: 150 }),
      tx({ customerName: 'Umar', udhaar: 20 }),
      tx({}),
    ],
  )
  // Both spellings of Ali's number lead to one customer, who owes 500 - 100 = 400. Umar paid 150
  // against 20, so his -130 is an advance. A wasooli does not add to the count, and the
  // transaction with neither name nor phone makes no customer.
  expect(walletCustomers(book).map((customer) => [customer.name, remainingUdhaar(customer), customer.count])).toEqual([
    ['Umar', -130, 1],
    ['Ali', 400, 1],
  ])
  // one customer's advance does not pay another's udhaar
  expect(udhaarReceivable(book)).toBe(400)
  expect(customerByPhoneOrName(book, '923001234567', '')?.name).toBe('Ali')
  expect(customerByPhoneOrName(book, '', 'UMAR')?.name).toBe('Umar')
})

describe('a typed customer', () => {
  // Ali's oldest entry has another phone but carries the khata of his first, so both numbers mean
  // him. There are two Umars, of whom only 0312 owes, and 0321 was used by Yousaf first and by
  // Kashif later. Iqbal's one field holds two numbers, and his key comes from the second.
  const book = testBook(
    [],
    [
      tx({ createdAt: 9, customerName: 'Ali', phone: '0300-1234567', type: 'wasooli', amount: 100 }),
      tx({ createdAt: 8, customerName: 'Ali', phone: '0300-1234567', udhaar: 500 }),
      tx({ createdAt: 2, customerName: 'Ali', phone: '0301-7654321', khata: '3001234567', udhaar: 40 }),
      tx({ createdAt: 7, customerName: 'Umar', phone: '0311', amount: 70 }),
      tx({ createdAt: 6, customerName: 'Umar', phone: '0312', udhaar: 80 }),
      tx({ createdAt: 5, customerName: 'Bilal', udhaar: 30 }),
      tx({ createdAt: 4, customerName: 'Kashif', phone: '0321', udhaar: 20 }),
      tx({ createdAt: 3, customerName: 'Yousaf', phone: '0321', udhaar: 90 }),
      tx({ createdAt: 1, customerName: 'Iqbal', phone: '0345-1111111 / 0346-2222222', udhaar: 60 }),
    ],
  )
  // The last column is the khata's key: a number without its leading 0 or +92, or a name in small
  // letters, and empty where no khata fits. Bilal had no number yet, so a typed 0315 still means
  // him, whereas Ali already has numbers and a strange one makes him somebody new.
  it.each([
    ['is known by his number', '', '+92 300 1234567', '3001234567'],
    ['whatever name stands beside it', 'Bilal', '0300-1234567', '3001234567'],
    ['by each of his numbers', '', '0345-1111111', '3462222222'],
    ['by one that only an older entry has', 'Ali', '0301-7654321', '3001234567'],
    ['by his name', 'ali', '', '3001234567'],
    ['also with his first number', 'Bilal', '0315', 'bilal'],
    ['of two of one name he is who owes', 'Umar', '', '0312'],
    ['by the name that his khata had before somebody else used his number', 'Yousaf', '', '0321'],
    ['by no number where none was typed', 'Aly', '-', ''],
    ['is new with another number', 'Ali', '0333', ''],
    ['is new with another name', 'Aly', '', ''],
  ])('%s', (_how, customerName, phone, khata) => {
    expect(khataFor(book, { customerName, phone })).toBe(khata)
  })

  // The entries with a uid are the ones corrected below, and the rest decide whose khata it stays.
  // Ahmed has a second entry under his number, so he keeps it when Karim's wrong entry leaves. The
  // 1000 at moment 4 holds 0345-1111111 against both later entries that used it. Usman's advance
  // of 2000 and Tariq's earlier visit stay with them when an entry turns out to be Sara's or
  // Zahid's.
  const corrected = testBook(
    [],
    [
      tx({ uid: 'wrong', createdAt: 9, customerName: 'Karim', phone: '0300-1111111', udhaar: 500 }),
      tx({ uid: 'ahmed', createdAt: 8, customerName: 'Ahmed', phone: '0300-1111111', udhaar: 3100 }),
      tx({ createdAt: 7, customerName: 'Ahmed', phone: '0300-1111111', udhaar: 10 }),
      tx({ createdAt: 6, customerName: 'Karim', udhaar: 1820 }),
      tx({ uid: 'nameless', createdAt: 5, phone: '0345-1111111', udhaar: 20 }),
      tx({ createdAt: 4, phone: '0345-1111111', udhaar: 1000 }),
      tx({ uid: 'hamza', createdAt: 6, customerName: 'Hamza', phone: '0345-1111111', udhaar: 30 }),
      tx({ uid: 'paid', createdAt: 2, customerName: 'Bilal', phone: '0311-1111111', udhaar: 500 }),
      tx({ createdAt: 3, phone: '0311-1111111', type: 'wasooli', amount: 200 }),
      tx({ createdAt: 1, phone: '0311-1111111', amount: 50 }),
      tx({ createdAt: 1, customerName: 'Imran Khn', type: 'wasooli', amount: 2000 }),
      tx({ uid: 'imran', createdAt: 0, customerName: 'Imran Khn', udhaar: 5100 }),
      tx({ uid: 'sara', createdAt: 9, customerName: 'Usman', udhaar: 500 }),
      tx({ createdAt: 8, customerName: 'Usman', type: 'wasooli', amount: 2000 }),
      tx({ createdAt: 7, customerName: 'Tariq', phone: '0322-1111111', amount: 100 }),
      tx({ uid: 'zahid', createdAt: 8, customerName: 'Tariq', khata: '3221111111', udhaar: 500 }),
    ],
  )
  // Each row gives the uid, the corrected phone, the expected khata and, where it changes too, the
  // corrected name.
  it.each([
    ['leaves the khata of whose number it was', 'wrong', '', 'karim'],
    ['also for a number that is new', 'nameless', '0333-2222222', ''],
    ['leaves it also to who is known by his number alone', 'hamza', '0333-2222222', ''],
    ['keeps his own', 'ahmed', '0333-2222222', '3001111111'],
    ['keeps it with what was paid by the number alone', 'paid', '0333-2222222', '3111111111'],
    ['keeps it where his name is corrected', 'imran', '', 'imran khn', 'Imran Khan'],
    ['leaves the advance to whose it was', 'sara', '', '', 'Sara'],
    ['leaves the khata to who came before', 'zahid', '', '', 'Zahid'],
    ['takes his entry to whom the corrected name means', 'imran', '', '3111111111', 'Bilal'],
  ])('whose entry is corrected %s', (_how, uid, phone, khata, customerName = '') => {
    const edited = corrected.transactions.get(uid)!
    // The phone replaces the stored one even when empty, while a name left out of the row stays as
    // it was stored.
    expect(khataFor(corrected, { customerName: customerName || edited.customerName, phone }, edited)).toBe(khata)
  })

  it('is known by the number of his visits, though he took udhaar by his name alone', () => {
    // The udhaar of 500 has no phone but carries this khata, and the visit that has the phone owes
    // nothing; both belong to one customer.
    expect(khataFor(corrected, { customerName: '', phone: '0322-1111111' })).toBe('3221111111')
  })
})

it('adds up a day: profit is charges less cost, with commission, less expenses', () => {
  const day = [
    { type: 'sale', amount: 5000, charges: 100, cost: 10, commission: 5, udhaar: 40 },
    { type: 'commission', amount: 500 },
    { type: 'expense', amount: 60 },
    { type: 'self', amount: 1000, cost: 7 },
    { type: 'cash', amount: 900 },
  ].map((values) => tx({ ...values, profit: walletProfit(tx(values)) }))
  const totals = summarizeWalletTx(day)
  // Only the sale is a customer's transaction, hence a count of 1 and an amount of 5000.
  // Commission is 5 + 500, cost is 10 + 7, and the cash entry adds to none of these sums. The
  // profit is 95 + 500 - 60 - 7 = 528.
  expect(totals).toMatchObject({
    count: 1,
    amount: 5000,
    commission: 505,
    cost: 17,
    expenses: 60,
    udhaar: 40,
    profit: 528,
  })
  // The profit is summed entry by entry, so this compares it with the separate sums: 100 - 17 +
  // 505 - 60 = 528.
  expect(totals.profit).toBe(totals.charges - totals.cost + totals.commission - totals.expenses)
})

describe('the charges', () => {
  // The pair 1000 and 1001 shows that a slab includes its upper limit: one rupee more already
  // costs the next fee.
  it.each([
    ['sale', 1000, 20],
    ['sale', 1001, 50],
    ['buy', 10000, 200],
    ['transfer', 15000, 300],
    ['bill', 70000, 20],
    ['load', 1000, 0],
  ] as const)('of a %s of %d are %d by default', (kind, amount, charges) => {
    expect(quoteCharges(defaultChargesTable, kind, amount)).toEqual({
      charges,
      cost: 0,
      commission: kind === 'load' ? 25 : 0,
    })
  })

  it('follow a stored plan, and its slabs however they were stored', () => {
    const stored = {
      sale: { mode: 'per1000', per1000: 15, min: 10 },
      buy: { mode: 'slab', slabs: [['500', '9'], 'x', [1]] },
    }
    const table = chargesTables.read({ collection: '', uid: 'ep_cfg', updatedAt: 0, data: stored })
    // At 15 per 1000, an amount of 100 gives 1.5, which the minimum lifts to 10, and 2500 gives
    // 37.5, rounded to 38.
    expect([100, 2500].map((amount) => chargesFor(table.sale, amount))).toEqual([10, 38])
    // Numbers stored as text are read as numbers, and entries that are not a pair are dropped.
    expect(table.buy.slabs).toEqual([[500, 9]])
    expect(table.bill).toEqual(defaultChargePlan('bill'))
  })

  it('grow by a slab of twice the last', () => {
    // The last default slab ends at 10000 for 200, so both double. Doubling nothing or 0 would
    // never get anywhere, so those start at 1000 for 20.
    expect([nextSlab(defaultChargePlan('sale').slabs), nextSlab([]), nextSlab([[0, 0]])]).toEqual([
      [20000, 400],
      [1000, 20],
      [1000, 20],
    ])
  })
})

it('prints a slip with what was paid and what is owed', () => {
  const options = { shopName: '', currency: 'Rs', paperSize: '58mm', bankNameFor: (code: string) => `Bank ${code}` }
  const sale = tx({ amount: 5000, charges: 100, udhaar: 1000, accountName: 'JazzCash', custBank: 'HBL' })
  const lines = walletSlipText(sale, options).split('\n')
  // Paper of 58mm takes 32 characters in a line; a longer one would break the columns.
  expect(lines.every((line) => line.length <= 32)).toBe(true)
  // The total is 5000 + 100 = 5100, and with 1000 left as udhaar the customer pays 4100 now.
  expect(lines).toEqual(
    expect.arrayContaining([
      '         EasyPaisa Shop',
      'Kis mein                Bank HBL',
      'Kul                     Rs 5,100',
      'Abhi diye               Rs 4,100',
      'UDHAAR (BAQI)           Rs 1,000',
    ]),
  )
  // In a buy the charges come off what the customer receives: 5000 - 100 = 4900. The wider paper
  // has 48 columns, here 9 for the label, 31 blanks and 8 for the sum.
  const paidOut = walletSlipText({ ...sale, type: 'buy', udhaar: 0 }, { ...options, paperSize: '80mm' })
  expect(paidOut).toContain(`Cash mila${' '.repeat(31)}Rs 4,900\n`)
  expect(paidOut).not.toContain('UDHAAR')
})

// The sign of the amount picks the words for cash and wasooli. A sale shows its account's name
// even without an id, while an expense without an id is titled Cash whatever name it carries.
it.each<[Partial<WalletTx>, string]>([
  [{ type: 'sale', accountName: 'JazzCash' }, 'Sale • JazzCash'],
  [{ type: 'cash', amount: -300 }, 'Cash Nikala'],
  [{ type: 'wasooli', amount: -300 }, 'Advance wapas • Cash'],
  [{ type: 'self', accountId: 'a', accountName: 'HBL', toAccountId: 'cash' }, 'Apna Transfer • HBL se Cash'],
  [{ type: 'expense', accountName: 'x' }, 'Kharcha • Cash'],
])('titles %o', (values, title) => {
  expect(walletTxTitle(tx(values))).toBe(title)
})

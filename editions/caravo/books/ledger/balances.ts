import { sumOf } from '../../../../core/formats/sumOf.ts'
import { netBook } from '../posting/ledgerLine.ts'
import { type Books, sumIn } from '../posting/record.ts'
import { cashBankAccounts, chartAccounts } from './accounts.ts'

/** Debits less credits of an account key, whatever the account's nature. */
export const accountBalance = (books: Books, key: string): number => sumIn(books, netBook, key)

/** Every account's balance on the side of its nature, by code. */
export const accountBalances = (books: Books): Map<string, number> =>
  new Map(
    chartAccounts(books).map(({ code, nature }) => [
      code,
      (nature === 'Cr' ? -1 : 1) * accountBalance(books, code) || 0,
    ]),
  )

/** What is in all cash and bank accounts together. */
export const liquidityBalance = (books: Books): number =>
  sumOf(cashBankAccounts(books), ({ code }) => accountBalance(books, code))

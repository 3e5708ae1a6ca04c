import { sumOf } from '../../../../core/formats/sumOf.ts'
import { netBook } from '../posting/ledgerLine.ts'
import { type Books, sumIn } from '../posting/record.ts'
import { cashBankAccounts } from './accounts.ts'

/** Debits less credits of an account key, whatever the account's nature. */
export const accountBalance = (books: Books, key: string): number => sumIn(books, netBook, key)

/** What is in all cash and bank accounts together. */
export const liquidityBalance = (books: Books): number =>
  sumOf(cashBankAccounts(books), ({ code }) => accountBalance(books, code))

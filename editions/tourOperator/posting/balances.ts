import { sumOf } from '#core/formats/sumOf.ts'
import { type AgencyBooks, sumIn } from '../access/record.ts'
import { cashBankAccounts } from './accounts.ts'
import { netBook } from './ledgerLine.ts'

/** Debits less credits of an account key, whatever the account's nature. */
export const accountBalance = (books: AgencyBooks, key: string): number => sumIn(books, netBook, key)

/** What is in all cash and bank accounts together. */
export const liquidityBalance = (books: AgencyBooks): number =>
  sumOf(cashBankAccounts(books), ({ code }) => accountBalance(books, code))

import type { Movement } from '#core/closing/drawer.ts'
import { changeCash } from '#core/closing/lateCash.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { BooksKind } from './BooksKind.ts'
import { isCash } from './bills/bill.ts'

/** Where the drawer's cash came from or went to, in a kind that counts it. */
export type CashRow = 'sale' | 'wasool' | 'supRet' | 'pur' | 'supPay' | 'exp' | 'custRet'

/** What a record moved in the drawer: nothing where it was paid another way, and below 0 what went out. */
export const inCash = (
  [row, amount]: readonly [CashRow, number],
  { date, method }: { date: number; method: string },
): Movement[] => [{ at: date, row, amount: isCash(method) ? amount : 0 }]

/** See `changeCash`. */
export function changeBooksCash(
  tx: Tx,
  { undoneCash }: BooksKind,
  key: string,
  before: readonly Movement[],
  after: readonly Movement[] = [],
): void {
  if (undoneCash) changeCash(tx, key, before, after, undoneCash)
}

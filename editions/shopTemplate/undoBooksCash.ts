import { undoCash } from '#core/closing/lateCash.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { BooksKind } from './BooksKind.ts'
import { isCash } from './bills/bill.ts'

/** Where the drawer's cash came from or went to, in a kind that counts it. */
export type CashRow = 'sale' | 'wasool' | 'supRet' | 'pur' | 'supPay' | 'exp' | 'custRet'

/** A record is taken out of the books: the cash that it had moved moves back now. Below 0 it had gone out. */
export function undoBooksCash(
  tx: Tx,
  { undoneCash }: BooksKind,
  key: string,
  [row, amount]: readonly [CashRow, number],
  { date, method }: { date: number; method: string },
): void {
  if (undoneCash && isCash(method)) undoCash(tx, key, { at: date, row, amount }, undoneCash)
}

import { splitAccountKey } from './accounts.ts'
import type { LedgerLine } from './ledgerLine.ts'

export interface AccountLine {
  /** of the ledger, or of a khata */
  line: Pick<LedgerLine, 'dt' | 'dr' | 'cr' | 'amount' | 'desc' | 'ref' | 'mode'>
  isDebit: boolean
}

/** An account key's lines, oldest first, out of the ledger's list. One with the account on both sides is there twice. */
export function accountLines(lines: readonly LedgerLine[], key: string): AccountLine[] {
  const [code, party] = splitAccountKey(key)
  const found: AccountLine[] = []
  for (let at = lines.length - 1; at >= 0; at--) {
    const line = lines[at]
    if (line.dr === code && (!party || line.pd === party)) found.push({ line, isDebit: true })
    if (line.cr === code && (!party || line.pc === party)) found.push({ line, isDebit: false })
  }
  return found
}

export interface StatementRow extends AccountLine {
  balance: number
}

/** All balances are debits less credits. */
export interface AccountStatement {
  opening: number
  rows: StatementRow[]
  debit: number
  credit: number
  closing: number
}

/** The days `from` and `to` belong to the period; an empty one leaves that end open. */
export function accountStatement(lines: readonly AccountLine[], from: string, to: string): AccountStatement {
  const statement: AccountStatement = { opening: 0, rows: [], debit: 0, credit: 0, closing: 0 }
  for (const { line, isDebit } of lines) {
    const isEarlier = line.dt < from
    if (to && !isEarlier && line.dt.slice(0, 10) > to) break
    statement.closing += isDebit ? line.amount : -line.amount
    if (isEarlier) statement.opening = statement.closing
    else {
      statement[isDebit ? 'debit' : 'credit'] += line.amount
      statement.rows.push({ line, isDebit, balance: statement.closing })
    }
  }
  return statement
}

/*
 * Turns a khata's entries into table rows, with an icon and a tone looked up by the kind of entry.
 * The key is the entry's place in the ledger, given before the rows are reversed: three entries
 * come out with keys 2, 1, 0, and one added at the end leaves the other keys as they were. The row
 * keeps its entry, which statementOf later takes back out.
 */
import type { KhataEntry, KhataKind, KhataLedger } from '#core/khata/khata.ts'
import type { LedgerRow } from '#kit/data/LedgerTable.tsx'

export interface KhataLine extends LedgerRow {
  entry: KhataEntry
}

/**
 * Typed as a record over KhataKind, so a new kind does not compile until it has a look here.
 */
const looks: Record<KhataKind, Pick<LedgerRow, 'icon' | 'tone'>> = {
  open: { icon: 'clock', tone: 'neutral' },
  bill: { icon: 'sales_list', tone: 'warning' },
  ret: { icon: 'return', tone: 'danger' },
  pay: { icon: 'cash_in', tone: 'success' },
  qist: { icon: 'cash_in', tone: 'success' },
  pbill: { icon: 'purchase', tone: 'warning' },
  pret: { icon: 'return', tone: 'info' },
  spay: { icon: 'cash_out', tone: 'success' },
}

/** A khata as its page lists it: the newest first. */
export const khataLines = (ledger: KhataLedger): KhataLine[] =>
  ledger
    .map((entry, key) => ({
      ...looks[entry.kind],
      key,
      date: entry.at,
      title: entry.title,
      detail: entry.detail,
      debit: entry.debit,
      credit: entry.credit,
      balance: entry.balance,
      isOpening: entry.kind === 'open',
      entry,
    }))
    .reverse()

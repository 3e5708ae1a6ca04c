import type { DocOf } from '#core/database/documents/docFamily.ts'
import { listOf, looseDecimal, looseText, paperNumber, type ValuesOf } from '#core/database/field.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { nearZero } from '#core/formats/tolerances.ts'
import { type AgencyBooks, agencyRecords } from '../../access/record.ts'
import { expectPostings } from '../../posting/expectedPostings.ts'
import type { Posting } from '../../posting/postings.ts'
import { nextInSeries } from '../../travel/payments/documentNumbers.ts'

/** By code. */
export const voucherTypes: Record<string, string> = {
  JV: 'Journal Voucher',
  BP: 'Bank Payment',
  BR: 'Bank Receipt',
  CP: 'Cash Payment',
  CR: 'Cash Receipt',
  EXP: 'Expense Voucher',
}

export const voucherTypeChoices = Object.entries(voucherTypes).map(([value, label]) => ({ value, label }))

/** "JV — Journal Voucher"; none for an unknown code. */
export const voucherTypeLabel = (type: string): string | undefined =>
  type === 'EXP' ? voucherTypes[type] : voucherTypes[type] && `${type} — ${voucherTypes[type]}`

const rowFields = {
  /** an account key */
  acc: looseText(),
  desc: looseText(),
  dr: looseDecimal(),
  cr: looseDecimal(),
}

export type VoucherRow = ValuesOf<typeof rowFields>

/** Rows of debits and credits that are entered by hand and must balance. */
export const entryVouchers = agencyRecords(
  'jd_log',
  'ev_',
  {
    type: looseText('JV'),
    date: looseText(),
    manual_no: looseText(),
    narration: looseText(),
    rows: listOf(rowFields),
    /** of the debits */
    total: looseDecimal(),
    seq: paperNumber(),
    doc_no: looseText(),
  },
  {
    lookups: [['type', 'seq']],
    post: ({ uid, rows }, post) => expectPostings(post, uid, pairRows(rows)),
  },
)

export type EntryVoucher = DocOf<typeof entryVouchers>

/** Each type has a series of its own. */
export function nextVoucherNumber(books: AgencyBooks, type: string): { seq: number; doc_no: string } {
  const seq = nextInSeries(books, entryVouchers, 'seq', { type })
  return { seq, doc_no: seriesText(`${type}-`, seq) }
}

interface VoucherPosting extends Posting {
  /** the debit row's, else the credit row's */
  desc: string
}

/** A ledger line has one debit and one credit, so the rows are matched in their order and split where they must be. */
export function pairRows(rows: readonly VoucherRow[]): VoucherPosting[] {
  const side = (amount: 'dr' | 'cr') =>
    rows.filter((row) => row[amount] > 0).map((row) => ({ ...row, left: row[amount] }))
  const [debits, credits] = [side('dr'), side('cr')]
  const pairs: VoucherPosting[] = []
  while (debits.length > 0 && credits.length > 0) {
    const [[debit], [credit]] = [debits, credits]
    const amount = Math.min(debit.left, credit.left)
    pairs.push({ debit: debit.acc, credit: credit.acc, amount, desc: debit.desc || credit.desc })
    for (const rows of [debits, credits]) {
      rows[0].left -= amount
      if (rows[0].left <= nearZero) rows.shift()
    }
  }
  return pairs
}

import { liveDoc } from '#core/database/documents/documents.ts'
import { nextPaperNo, removeDoc } from '#core/database/documents/familyDocs.ts'
import { withIds } from '#core/database/documents/listItems.ts'
import { refuseOverNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { TradeKind } from '../BooksKind.ts'
import { billNet } from '../bills/bill.ts'
import { checkedLines } from '../bills/billWrites.ts'
import { addRecord, changeRecord, neededRecord } from '../records.ts'
import type { BooksQuotation } from './quotation.ts'

type QuotationValues = Pick<BooksQuotation, 'lines'> & Partial<BooksQuotation>

/** The name outlives the customer's record. */
const customerIn = (tx: Tx, { families }: TradeKind, { cust }: QuotationValues) =>
  cust !== undefined && { custName: liveDoc(tx, families.customers, cust)?.name ?? '' }

export function addQuotation(tx: Tx, kind: TradeKind, uid: string, values: QuotationValues): BooksQuotation {
  const { quotations } = kind.families
  const total = billNet({ disc: 0, delivery: 0, ...values })
  const quotation = {
    ...values,
    ...customerIn(tx, kind, values),
    lines: withIds(tx, checkedLines(tx, kind, values)),
    total,
    no: nextPaperNo(tx, quotations),
  }
  return addRecord(tx, quotations, uid, quotation)
}

/** It keeps its number and its date. A form gives it as it has `seen` it. */
export function changeQuotation(
  tx: Tx,
  kind: TradeKind,
  uid: string,
  values: QuotationValues,
  seen?: BooksQuotation,
): BooksQuotation {
  const { quotations } = kind.families
  const stored = neededRecord(tx, quotations, uid, 'Quotation')
  if (stored.bill) refuse('Is quotation ka bill ban chuka hai.')
  refuseOverNewer(stored, values, seen)
  const lines = withIds(tx, checkedLines(tx, kind, values), stored.lines)
  const changes = { ...values, ...customerIn(tx, kind, values), lines, total: billNet({ ...stored, ...values }) }
  return changeRecord(tx, quotations, uid, changes, 'Quotation')
}

/** A bill made from it stays as it is. */
export function deleteQuotation(tx: Tx, kind: TradeKind, uid: string): void {
  removeDoc(tx, kind.families.quotations, uid)
}

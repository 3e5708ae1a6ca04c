import { liveDoc, upsertDoc } from '#core/database/documents/documents.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { docsWhere } from '#core/database/documents/lookups.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import type { BooksKind, TradeKind } from '../BooksKind.ts'
import { type BooksBill, baseQty } from '../bills/bill.ts'
import { bringBackParty } from '../parties/bringBackParty.ts'
import { accountsOf, addRecord, neededRecord } from '../records.ts'
import { refundedLines } from './refund.ts'
import { isSetOff, type ReturnLine, returnedKey, returnTotal, type TradeReturn } from './return.ts'

type NewReturn = Pick<TradeReturn, 'lines'> & Partial<TradeReturn>

export function addReturn(tx: Tx, kind: TradeKind, uid: string, values: NewReturn): TradeReturn {
  const { bills, returns, customers, suppliers } = kind.families
  const saved = liveDoc(tx, returns, uid)
  if (saved) return saved
  const back = values.lines.filter((line) => line.qty > 0)
  if (back.length === 0) refuse('Wapsi ki miqdar likhein')
  const bill = values.bill ? neededRecord(tx, bills, values.bill, 'Bill') : undefined
  const lines = bill ? refundedLines(bill, back, docsWhere(tx, returns, 'bill', bill.uid)) : withCost(tx, kind, back)
  if (bill) takeFromBill(tx, kind, bill, returnTotal({ lines }))
  const goods = addRecord(tx, returns, uid, { ...values, lines })
  if (isSetOff(goods)) {
    const toSupplier = goods.kind === 'sup'
    if (!goods.party) refuse(toSupplier ? 'Supplier chunein' : 'Khate ke liye customer chunein')
    if (toSupplier) neededRecord(tx, suppliers, goods.party, 'Supplier')
    else neededRecord(tx, customers, goods.party, bill?.custName || 'Customer')
  }
  if (bill) checkAgainstBill(tx, kind, bill, goods)
  return goods
}

/**
 * Of two counters that take something back from a bill, or cancel it, before they have heard of each other, one has done it:
 * together they could give back more than was sold.
 */
export function takeFromBill(tx: Tx, { families }: BooksKind, bill: BooksBill, value: number): void {
  onlyOnce(tx, bill, `Bill ${bill.no} ki wapsi`, value)
  touch(tx, families.bills, bill.uid)
}

/** Whoever knows of this return goes on from another bill. */
const touch = (tx: Tx, bills: BooksKind['families']['bills'], uid: string) => upsertDoc(tx, bills.write({}, uid))

/** Goods that are not on a known bill cost what their items cost now. */
const withCost = (tx: Tx, { families }: TradeKind, lines: readonly ReturnLine[]) =>
  lines.map((line) => ({ ...line, cost: liveDoc(tx, families.items, line.item)?.cost }))

/** With this return stored, no more may have come back from the bill than was sold on it. */
function checkAgainstBill(tx: Tx, kind: TradeKind, bill: BooksBill, goods: TradeReturn): void {
  if (bill.cancelled) refuse('Ye bill cancel ho chuka hai')
  for (const { item, name } of goods.lines) {
    const sold = sumOf(
      bill.lines.filter((line) => line.item === item),
      baseQty,
    )
    const returned = tally(tx, accountsOf(kind.prefix).returned, returnedKey(bill.uid, item))
    if (exceeds(returned, sold)) refuse(`${name}: bill se zyada wapas nahi ho sakta`)
  }
}

export function deleteReturn(tx: Tx, kind: BooksKind, uid: string): void {
  const goods = removeDoc(tx, kind.families.returns, uid)
  if (!goods) return
  if (liveDoc(tx, kind.families.bills, goods.bill)) touch(tx, kind.families.bills, goods.bill)
  bringBackParty(tx, kind, goods.kind, goods.party)
}

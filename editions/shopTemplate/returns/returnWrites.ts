import { liveDoc } from '#core/database/documents/documents.ts'
import { removeDoc } from '#core/database/documents/familyDocs.ts'
import { tally } from '#core/database/documents/tallies.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { exceeds } from '#core/formats/tolerances.ts'
import type { BooksKind, TradeKind } from '../BooksKind.ts'
import { baseQty } from '../bills/bill.ts'
import { accountsOf, addRecord, neededRecord } from '../records.ts'
import { isSetOff, returnedKey, type TradeReturn } from './return.ts'

type NewReturn = Pick<TradeReturn, 'lines'> & Partial<TradeReturn>

export function addReturn(tx: Tx, kind: TradeKind, uid: string, values: NewReturn): TradeReturn {
  const { returns, customers, suppliers } = kind.families
  const saved = liveDoc(tx, returns, uid)
  if (saved) return saved
  const goods = addRecord(tx, returns, uid, { ...values, lines: values.lines.filter((line) => line.qty > 0) })
  if (goods.lines.length === 0) refuse('Wapsi ki miqdar likhein')
  if (isSetOff(goods)) {
    const toSupplier = goods.kind === 'sup'
    if (!goods.party) refuse(toSupplier ? 'Supplier chunein' : 'Khate ke liye customer chunein')
    if (toSupplier) neededRecord(tx, suppliers, goods.party, 'Supplier')
    else neededRecord(tx, customers, goods.party, 'Customer')
  }
  if (goods.bill) checkAgainstBill(tx, kind, goods)
  return goods
}

/** With this return stored, no more may have come back from the bill than was sold on it. */
function checkAgainstBill(tx: Tx, kind: TradeKind, goods: TradeReturn): void {
  const bill = neededRecord(tx, kind.families.bills, goods.bill, 'Bill')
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
  removeDoc(tx, kind.families.returns, uid)
}

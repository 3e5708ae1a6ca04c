import { liveDoc } from '#core/database/documents/documents.ts'
import { changeDoc, nextPaperNo } from '#core/database/documents/familyDocs.ts'
import { talliesOf } from '#core/database/documents/tallies.ts'
import { onlyOnce } from '#core/database/outbox.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { dayKey } from '#core/formats/dates.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { BooksKind, TradeKind } from '../BooksKind.ts'
import { bringBackParty } from '../parties/bringBackParty.ts'
import { accountsOf, addRecord, changeRecord, neededRecord } from '../records.ts'
import { type BooksBill, type BooksBillLine, billNet, billUnpaid, takeBackOf } from './bill.ts'

export type NewBill = Pick<BooksBill, 'lines'> & Partial<BooksBill>

/** Stores a bill under the next number and marks the quotation it was made from. The same uid twice makes one bill. */
export function saveBill(tx: Tx, kind: TradeKind, uid: string, values: NewBill): BooksBill {
  const { bills, quotations, customers } = kind.families
  const saved = liveDoc(tx, bills, uid)
  if (saved) return saved
  const lines = checkedLines(tx, kind, values)
  const { disc = 0, delivery = 0 } = values
  if (Math.min(disc, delivery, ...lines.map(({ price }) => price)) < 0) refuse('Bill mein raqam 0 se kam nahi ho sakti')
  const total = billNet({ ...values, disc, delivery })
  if (!values.cust && (values.paid ?? 0) < total) refuse(`Udhaar ke liye ${kind.words.party} chunein`)
  const quotation = values.quote ? liveDoc(tx, quotations, values.quote) : undefined
  if (quotation?.bill) refuse('Is quotation ka bill ban chuka hai.')
  if (quotation) {
    // One that is deleted meanwhile leaves its bill alone, so this is no key of the quotation itself.
    onlyOnce(tx, { uid: `${quotation.uid}.bill` }, `Quotation ${quotation.no} ka bill`, total)
    changeDoc(tx, quotations, quotation.uid, { bill: uid })
  }
  // The name outlives the customer's record.
  const custName = values.custName || liveDoc(tx, customers, values.cust ?? '')?.name
  const bill = { ...values, custName, lines, total, no: nextPaperNo(tx, bills), cancelled: false }
  return addRecord(tx, bills, uid, bill)
}

/** The lines of a bill or a quotation with their cost as it is now. Its customer and its items must still exist. */
export function checkedLines(tx: Tx, { families, words }: TradeKind, sale: { cust?: string; lines: BooksBillLine[] }) {
  if (sale.lines.length === 0) refuse(`Pehle ${words.item.toLowerCase()} add karein`)
  if (sale.cust) neededRecord(tx, families.customers, sale.cust, 'Customer')
  return sale.lines.map((line) => {
    if (!(line.qty > 0)) refuse(`${line.name} ki miqdar likhein`)
    return { ...line, cost: neededRecord(tx, families.items, line.item, line.name).cost }
  })
}

/**
 * A cancelled bill keeps its number and counts in no stock, balance or total, as what was paid for it: later than on its day it
 * is taken back.
 */
export function setBillCancelled(tx: Tx, kind: BooksKind, uid: string, cancelled: boolean): BooksBill {
  // The returned goods would come back into stock a second time, and the khata would be credited twice.
  if (cancelled && talliesOf(tx, accountsOf(kind.prefix).returned, `${uid}/`).size > 0)
    refuse('Is bill ka maal wapas aa chuka hai. Pehle wapsi delete karein.')
  const bill = neededRecord(tx, kind.families.bills, uid, 'Bill')
  if (dayKey(bill.date) !== dayKey(tx.now)) refuse(`Purane din ka bill cancel nahi hota: "${takeBackOf(kind)}" karein.`)
  // The udhaar of a restored bill needs a khata to stand in.
  if (isDue(billUnpaid({ ...bill, cancelled })))
    neededRecord(tx, kind.families.customers, bill.cust, bill.custName || 'Customer')
  onlyOnce(tx, bill, `Bill ${bill.no} ${cancelled ? 'cancel' : 'bahal'}`, billNet(bill))
  const changed = changeRecord(tx, kind.families.bills, uid, { cancelled, cancelledAt: tx.now }, 'Bill')
  bringBackParty(tx, kind, 'cust', bill.cust)
  return changed
}

import { liveDoc, upsertDoc } from '../../database/documents/documents.ts'
import type { Tx } from '../../database/Tx.ts'
import { giveBackExchangedUnit } from '../../serials/exchangedUnit.ts'
import { returnImeiUnits, unitsOfSale } from '../../serials/imeiUnits.ts'
import { billAddOns, billAddOnsUid } from '../billAddOns.ts'
import { waysBack } from '../billFigures.ts'
import { type Sale, saleItems, sales } from '../sale.ts'
import { firstExchange, saleExtras, saleExtrasUid } from '../saleExtras.ts'
import { returnSale } from '../saleWrites.ts'
import { creditNoteIn, creditNotes } from './creditNote.ts'

/** Takes a whole bill back, its phones and laptops too. False when there is none or it came back before. */
export function returnBill(tx: Tx, saleId: number): boolean {
  if (!returnSale(tx, saleId)) return false
  const sale = tx.get(sales, saleId)!
  const units = sale.uid ? unitsOfSale(tx, sale.uid) : []
  if (units.length > 0) returnImeiUnits(tx, units, tx.list(saleItems, 'saleId', saleId))
  refillNote(tx, sale)
  const phone = giveBackExchangedUnit(tx, sale)
  if (phone) {
    const { billNumber: exFrom, amountPaid: exCredit } = sale
    const before = liveDoc(tx, saleExtras, saleExtrasUid(sale.uid))
    const { cash, bank } = storedWaysBack(tx, sale, phone)
    const extras = { exFrom, exCredit, exKept: 0, refund: cash + bank, refundByBank: bank > 0, cnIssued: '' }
    upsertDoc(tx, saleExtras.write({ ...firstExchange(before), ...extras }, saleExtrasUid(sale.uid)))
  }
  for (const follow of tx.families.afterReturn) follow(tx, sale)
  return true
}

/** How the money for a whole bill goes back, as the database knows it. */
export function storedWaysBack(tx: Tx, sale: Sale, phone?: { paidCash: number }): ReturnType<typeof waysBack> {
  const pays = liveDoc(tx, billAddOns, billAddOnsUid(sale.uid))?.pays
  return waysBack(sale, pays, liveDoc(tx, saleExtras, saleExtrasUid(sale.uid)), phone)
}

/** What the bill took from a credit note is on the note again. */
function refillNote(tx: Tx, { uid }: Sale): void {
  const extras = liveDoc(tx, saleExtras, saleExtrasUid(uid))
  const cnUsed = extras?.cnUsed || extras?.exNote
  if (!cnUsed) return
  upsertDoc(tx, saleExtras.write({ cnUsed, cnBack: true }, saleExtrasUid(uid)))
  const stored = tx.listDocs('offers', creditNotes.prefix).find(({ data }) => data.code === cnUsed)
  const note = stored && creditNoteIn(tx, stored.uid)
  if (note) upsertDoc(tx, creditNotes.write({ uses: note.uses }, note.uid))
}

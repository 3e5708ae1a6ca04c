import type { DocOf } from '#core/database/documents/docFamily.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { type AgencyBooks, recordsWhere, requireRecord } from '../../access/record.ts'
import { accounts } from '../../posting/accounts.ts'
import { openSave, type SaveAs } from '../../posting/batch.ts'
import { invoices, seatBlocks } from '../lineDocuments/documentFamilies.ts'
import { documentSellTotal } from '../lineDocuments/lineDocument.ts'
import { storeDocument } from '../lineDocuments/operations.ts'

export type SeatBlock = DocOf<typeof seatBlocks>

/** Every passenger on a block's invoices takes a seat. */
export function seatSales(books: AgencyBooks, block: string): { sold: number; sales: number } {
  const sales = recordsWhere(books, invoices, 'block_id', block)
  return { sold: sumOf(sales, ({ lines }) => lines.length), sales: sumOf(sales, documentSellTotal) }
}

interface SeatSale {
  pax: string
  passport: string
  customer_id: string
  price: number
  /** in cash */
  received: number
}

/** Writes a ticket invoice without a cost: the block has posted that. */
function sellSeat(tx: Tx, blockId: string, sale: SeatSale, as: Exclude<SaveAs, string>): string {
  const { batch, repeated } = openSave(tx, invoices, as, 'invoices')
  if (repeated) return repeated
  const { seats, pnr, airline, flight, sector, travel_date } = requireRecord(tx, seatBlocks, blockId)
  const { customer_id, price: sell, received } = sale
  const pax = sale.pax.trim() || refuse('Passenger name likhein')
  if (seatSales(tx, blockId).sold >= seats) refuse('Is block ki sab seats bik chuki hain.')
  const detail = `${flight} ${sector} • PNR ${pnr} (seat block)`.trim()
  const values = {
    type: 'ticket',
    customer_id,
    customer_name: customer_id ? '' : pax,
    lead_pax: pax,
    block_id: blockId,
    rows: [{ pax, pnr, airline, sector, travel_date, passport: sale.passport.trim(), basic: 0, sell }],
    lines: [{ cat: 'ticket', sup: '', buy: 0, sell, desc: pax, detail, qty: 1, rate: amountText(sell) }],
  }
  return storeDocument(batch, { prefix: 'inv_', values }, as, { amount: received, account: accounts.cash }).uid
}

export const seatBlockOperations = { writes: { sellSeat } }

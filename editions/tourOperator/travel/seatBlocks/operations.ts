import type { DocOf } from '#core/database/documents/docFamily.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { requireRecord } from '../../access/record.ts'
import { accounts } from '../../posting/accounts.ts'
import { openSave, type SaveAs } from '../../posting/batch.ts'
import { invoices, seatBlocks } from '../lineDocuments/documentFamilies.ts'
import { storeDocument } from '../lineDocuments/operations.ts'
import { labelled, spaced } from '../lineDocuments/rows.ts'
import { seatSales } from '../lineDocuments/seatSales.ts'

export type SeatBlock = DocOf<typeof seatBlocks>

interface SeatSale {
  pax: string
  passport: string
  customer_id: string
  price: number
  /** in cash */
  received: number
}

/** On the invoice of a seat, also after an edit. */
const fromBlock = '(seat block)'

/** Writes a ticket invoice without a cost: the block has posted that. */
function sellSeat(tx: Tx, blockId: string, sale: SeatSale, as: Exclude<SaveAs, string>): string {
  const { batch, repeated } = openSave(tx, invoices, as, 'pnrblocks', 'invoices:c')
  if (repeated) return repeated
  const block = requireRecord(tx, seatBlocks, blockId)
  const { seats, pnr, airline, flight, sector, travel_date } = block
  const { customer_id, price: sell, received } = sale
  const pax = sale.pax.trim() || refuse('Passenger name likhein')
  if (seatSales(tx, blockId).sold >= seats) refuse('Is block ki sab seats bik chuki hain.')
  const passport = sale.passport.trim()
  const detail = dotted(spaced(flight, sector), spaced(labelled('PNR', pnr), fromBlock), labelled('PP', passport))
  const row = { pax, pnr, airline, flight, sector, travel_date, passport, basic: 0, sell }
  const values = {
    type: 'ticket',
    customer_id,
    lead_pax: pax,
    block_id: blockId,
    rows: [{ ...row, seat_block: fromBlock }],
    lines: [{ cat: 'ticket', sup: '', buy: 0, sell, desc: pax, detail, qty: 1, rate: amountText(sell) }],
  }
  return storeDocument(batch, { prefix: 'inv_', values }, as, { amount: received, account: accounts.cash }).uid
}

export const seatBlockOperations = { writes: { sellSeat } }

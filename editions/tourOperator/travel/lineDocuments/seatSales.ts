import type { Tx } from '#core/database/Tx.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { todayText } from '../../access/dates.ts'
import { type AgencyBooks, findRecord, listAgencyRecords, recordsWhere } from '../../access/record.ts'
import { invoices, seatBlocks } from './documentFamilies.ts'
import { documentSellTotal } from './lineDocument.ts'

/** Every passenger on a block's invoices takes a seat. */
export function seatSales(books: AgencyBooks, block: string): { sold: number; sales: number } {
  const sales = recordsWhere(books, invoices, 'block_id', block)
  return { sold: sumOf(sales, ({ lines }) => lines.length), sales: sumOf(sales, documentSellTotal) }
}

/** The blocks of coming flights of which two desks have sold the same seats before they had heard of each other. */
export const oversoldBlocks = (books: AgencyBooks) =>
  listAgencyRecords(books, seatBlocks).filter(
    ({ uid, seats, travel_date }) => (!travel_date || travel_date >= todayText()) && seatSales(books, uid).sold > seats,
  )

/** Of a block, or of the one that an invoice sells from: below 0 when it was oversold, and 0 for any other document. */
export function seatsLeft(tx: Tx, id: string): number {
  const block = findRecord(tx, seatBlocks, findRecord(tx, invoices, id)?.block_id ?? id)
  return block ? block.seats - seatSales(tx, block.uid).sold : 0
}

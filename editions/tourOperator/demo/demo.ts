import type { Tx } from '#core/database/Tx.ts'
import { type AgencyBooks, listAgencyRecords } from '../access/record.ts'
import { groups } from '../travel/groups/group.ts'
import type { DocumentLine } from '../travel/lineDocuments/lineDocument.ts'
import { pilgrims } from '../travel/pilgrims/pilgrim.ts'

export const demoAgencyName = 'Noor-e-Haram Travels'

export const mayLoadDemoData = (books: AgencyBooks): boolean =>
  listAgencyRecords(books, groups).length === 0 && listAgencyRecords(books, pilgrims).length === 0

/** The ids of those with whom the sample agency trades. */
export interface Partners {
  party: Record<'agent' | 'farAgent' | 'family' | 'firm', string>
  supplier: Record<'airline' | 'hotels' | 'visas' | 'goods', string>
}

export interface Demo extends Partners {
  tx: Tx
  /** the date so many days from today */
  day(offset: number): string
}

/** A document's line of so many units, with the cost and the price of one. */
export const demoLine = (
  cat: string,
  desc: string,
  sup: string,
  qty: number,
  buy: number,
  sell: number,
): DocumentLine => ({
  cat,
  desc,
  detail: '',
  sup,
  qty,
  rate: String(sell),
  buy: qty * buy,
  sell: qty * sell,
})

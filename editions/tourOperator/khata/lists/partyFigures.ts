import type { ShopController } from '#core/shop/ShopController.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { listAgencyRecords, recordsWhere } from '../../access/record.ts'
import { type Party, parties, partyReceipts } from '../../parties/party.ts'
import { posSales } from '../../travel/counter/posSale.ts'
import { documentFamilies } from '../../travel/lineDocuments/documentFamilies.ts'
import { partyBalanceOf, partyTrade } from '../../travel/payments/partyBalance.ts'
import { tickets } from '../../travel/tickets/ticket.ts'

export type ListedType = 'Agent' | 'Customer'

export interface PartyFigures extends ReturnType<typeof partyTrade> {
  party: Party
  balance: number
  /** of the client alone: what he is owed as a supplier stands among the payables */
  owes: number
  /** 0 for none */
  limit: number
  isOverLimit: boolean
  /** something was sold to it or received from it in the month */
  isActive: boolean
}

/** The figures are complete once these are loaded. */
export const figureFamilies = [tickets, posSales, partyReceipts, ...documentFamilies]

/** The agents, or the customers with the walk-ins. `month` is "yyyy-MM". */
export const listPartyFigures = (shop: ShopController, type: ListedType, month: string): PartyFigures[] =>
  listAgencyRecords(shop, parties)
    .filter(({ party_type }) => (party_type === 'Agent') === (type === 'Agent'))
    .map((party) => {
      const balance = partyBalanceOf(shop, party)
      const limit = Math.max(0, numberIn(party.credit_limit))
      const isActive = newestRecords(shop, party.uid).some((record) => record?.created_at.startsWith(month))
      const owes = Math.max(0, partyBalanceOf(shop, party, true))
      return {
        ...partyTrade(shop, party),
        party,
        balance,
        owes,
        limit,
        isOverLimit: limit > 0 && balance > limit,
        isActive,
      }
    })

const newestRecords = (shop: ShopController, id: string) => [
  recordsWhere(shop, tickets, 'client_id', id).at(0),
  recordsWhere(shop, posSales, 'client_id', id).at(0),
  recordsWhere(shop, partyReceipts, 'client_id', id).at(0),
  ...documentFamilies.map((family) => recordsWhere(shop, family, 'customer_id', id).at(0)),
]

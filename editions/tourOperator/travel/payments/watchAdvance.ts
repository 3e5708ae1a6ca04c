import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { findRecord } from '../../access/record.ts'
import { parties } from '../../parties/party.ts'
import { posSales } from '../counter/posSale.ts'
import { tickets } from '../tickets/ticket.ts'
import { partyBalanceOf } from './partyBalance.ts'

/**
 * Call it before a bill of the party is corrected. What it gives tells afterwards how much of the party's money the bill no
 * longer takes: whoever pays that back has to write it down. Nothing where none is free.
 */
export function watchAdvance(shop: ShopController, partyId = ''): () => string | undefined {
  const party = findRecord(shop, parties, partyId)
  if (!party || !shop.docs.loaded(tickets, posSales)) return () => undefined
  const advance = () => Math.max(0, -partyBalanceOf(shop, party, true))
  const before = advance()
  return () => {
    const freed = advance() - before
    return isDue(freed) ? `${money(freed)} ${party.name} ke khate mein jama` : undefined
  }
}

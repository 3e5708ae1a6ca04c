import { refuse } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { askCashBesideAdvance } from '#editions/shared/questions/askCashBesideAdvance.ts'
import { findRecord } from '../../access/record.ts'
import { parties } from '../../parties/party.ts'
import { remainingPayable, supplierName } from '../../parties/supplier.ts'
import { posSales } from '../counter/posSale.ts'
import { tickets } from '../tickets/ticket.ts'
import { partyBalanceOf } from './partyBalance.ts'

/**
 * The money that comes in now, of what was typed beside a bill with `toPay` still open: what its customer has paid in advance
 * is no new money. Nothing when the user went back.
 */
export async function askFreshMoney(
  shop: ShopController,
  partyId: string,
  toPay: number,
  typed: number,
): Promise<number | undefined> {
  const party = typed > 0 ? findRecord(shop, parties, partyId) : undefined
  if (!party) return typed
  await shop.until(() => shop.docs.loaded(tickets, posSales))
  const [advance, cash] = [-partyBalanceOf(shop, party, true), Math.min(typed, Math.max(0, toPay))]
  const fresh = await askCashBesideAdvance({ customer: party.name, advance, toPay, cash })
  return fresh === cash ? typed : fresh
}

/** For a form, which stays open when the user went back. */
export const freshMoney = async (
  shop: ShopController,
  partyId: string,
  toPay: number,
  typed: number,
): Promise<number> =>
  (await askFreshMoney(shop, partyId, toPay, typed)) ??
  refuse('Batayein ke raqam abhi mili hai ya advance se katni hai.')

/** The same for what a supplier is paid beside the goods that come from him. */
export async function freshPayout(shop: ShopController, supplierId: string, toPay: number, cash: number) {
  const [supplier, advance] = [supplierName(shop, supplierId), -remainingPayable(shop, supplierId)]
  const fresh = await askCashBesideAdvance({ supplier, advance, toPay, cash })
  return fresh ?? refuse('Batayein ke raqam abhi di hai ya advance se katni hai.')
}

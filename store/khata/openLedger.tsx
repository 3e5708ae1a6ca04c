/*
 * Turns the shop's customers into choices for the party picker, then opens the chosen one's detail
 * page.
 */
import type { ShopController } from '../../core/shop/ShopController.ts'
import { openPage } from '../../kit/frame/openPage.ts'
import { pickParty } from '../../kit/pickers/pickParty.tsx'
import { CustomerDetailScreen } from './CustomerDetailScreen.tsx'

/** Asks whose khata is wanted and opens it. */
export async function openLedger(shop: ShopController): Promise<void> {
  // The picker gets its ids as text, so the number is made into text here and back below.
  const parties = shop.customers.rows.map(({ id, name, phone, balanceToGet }) => ({
    id: String(id),
    name,
    phone,
    balance: balanceToGet,
  }))
  const party = await pickParty({ title: 'Kis ka khata?', parties, none: 'Ye customer nahi mila' })
  // Without a choice no page opens.
  if (party) await openPage(<CustomerDetailScreen id={Number(party.id)} />)
}

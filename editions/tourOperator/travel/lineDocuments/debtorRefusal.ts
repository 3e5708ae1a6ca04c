import type { ShopController } from '#core/shop/ShopController.ts'
import { strangerRefusal } from '../../parties/strangerRefusal.ts'
import { billedName } from './documentTexts.ts'
import type { LineDocument } from './lineDocument.ts'

/** Why this much of a document cannot stay open under the name that it bills; a name that is stored already may stay. */
export async function debtorRefusal(
  shop: ShopController,
  { customer_id, customer_name, lead_pax, family_head }: Partial<LineDocument>,
  unpaid: number,
  stored?: LineDocument,
): Promise<string | undefined> {
  const name = customer_name || lead_pax || family_head || ''
  if (customer_id || (stored && billedName(shop, stored) === name)) return undefined
  return strangerRefusal(shop, name, unpaid)
}

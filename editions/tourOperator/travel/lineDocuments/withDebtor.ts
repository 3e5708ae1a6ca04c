import type { ShopController } from '#core/shop/ShopController.ts'
import { askDebtor } from '../../parties/askDebtor.ts'
import { billedName } from './documentTexts.ts'
import type { LineDocument } from './lineDocument.ts'

/**
 * The values with the customer in whose khata this much of the document stays open. A name that is stored already may stay
 * without one.
 */
export async function withDebtor<V extends Partial<LineDocument>>(
  shop: ShopController,
  values: V,
  unpaid: number,
  stored?: LineDocument,
): Promise<V> {
  const { customer_id, customer_name, lead_pax, family_head } = values
  const name = customer_name || lead_pax || family_head || ''
  if (customer_id || (stored && billedName(shop, stored) === name)) return values
  const debtor = await askDebtor(shop, name, unpaid)
  return debtor ? { ...values, customer_id: debtor.uid, ...(customer_name && { customer_name: '' }) } : values
}

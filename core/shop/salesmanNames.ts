import { type BillAddOns, billAddOns } from '../records/billAddOns.ts'
import { madeOnce } from './madeOnce.ts'
import type { ShopController } from './ShopController.ts'

/** Each name once, whatever its letter case, as it was written last. */
const namesOn = madeOnce((bills: readonly BillAddOns[]): readonly string[] => {
  const names = new Map<string, string>()
  for (const { salesman } of bills) if (salesman) names.set(salesman.toLowerCase(), salesman)
  return [...names.values()].sort()
})

/** The salesmen that the shop's bills name. */
export const salesmanNames = (shop: ShopController): readonly string[] => namesOn(shop.docs.of(billAddOns))

import { imeiUnits, unitNumberKey } from '#core/serials/imeiRecord.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useShopMenus } from '#shell/menu/useMenu.ts'
import { addToBill, isScanned } from './shelf.ts'

/**
 * A phone is sold by its IMEI, on a bill of its own kind: its number leads there. On a bill that has begun here, and in a
 * shop that has only these, it is one more of its model. False for any other code.
 */
export function useUnitSale(): (code: string) => boolean {
  const shop = useShopController()
  const { newSale, entries } = useShopMenus()
  const hasOwnBills = newSale.id !== entries.counter.id
  return (code) => {
    const units = shop.docs.of(imeiUnits).where('number', unitNumberKey(code))
    const unit = units.find(({ status }) => status === 'stock')
    const model = unit && shop.products.byUid(unit.productUid)
    if (unit && hasOwnBills && shop.cart.lines.length === 0) openEntry(newSale, { recordId: unit.uid })
    else if (!model) return false
    else if (!isScanned(shop.cart.lines, unit)) void addToBill(shop, model, unit)
    return true
  }
}

import type { DatabaseLink } from '#core/database/DatabaseLink.ts'
import type { BusinessType } from '#core/kinds.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import type { autoPartsData } from '#editions/autoparts/data.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import type { hardwareData } from '#editions/hardware/data.ts'
import { hardware } from '#editions/hardware/kind.ts'
import { garmentsShop, phoneShop, store, walletShop } from './shops/mainShell.ts'
import { printingPress, restaurant, ticketAgency, tourOperator } from './shops/ownShell.ts'
import type { SampleShop } from './shops/SampleShop.ts'
import { pharmacyShop, tradeShop } from './shops/template.ts'

export const sampleShops: Record<BusinessType, SampleShop> = {
  general: store,
  mobile: phoneShop,
  garments: garmentsShop,
  easypaisa: walletShop,
  dinaro: restaurant,
  airvane: ticketAgency,
  inkvora: printingPress,
  medical: pharmacyShop,
  hardware: tradeShop(hardware, (shop) => shop.calls<typeof hardwareData>('hardware').loadHardwareDemo()),
  autoparts: tradeShop(autoParts, (shop) => shop.calls<typeof autoPartsData>('autoparts').seedDemoData()),
  caravo: tourOperator,
  computer: store,
  voltaq: store,
  distributor: store,
}

/** The shop behind a link with all its records read. It does not sync. */
export async function shopBehind(link: DatabaseLink): Promise<ShopController> {
  const shop = new ShopController(link, { notice: () => {} } as Partial<Ports> as Ports)
  await shop.readPreferences()
  await shop.readLists().all
  return shop
}

/** What does not agree with the number of stored sales: nothing, unless a sale is stored in part, or a part of it twice. */
export function partsAstray(kind: BusinessType, shop: ShopController): string[] {
  const { sales, traces } = sampleShops[kind]
  const { length } = sales(shop)
  return Object.entries(traces(shop))
    .filter(([, count]) => count !== length)
    .map(([name, count]) => `${kind}: ${length} sales are stored, but "${name}" tells of ${count}`)
}

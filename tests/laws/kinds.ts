import type { BusinessType } from '#core/kinds.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Counter } from './Counter.ts'
import { mainShell } from './kinds/mainShell.ts'
import { accessories, phones } from './kinds/mobile.ts'
import { pharmacyShop } from './kinds/pharmacy.ts'
import { printShop } from './kinds/printShop.ts'
import { restaurant } from './kinds/restaurant.ts'
import { autoPartsShop, hardwareShop } from './kinds/template.ts'
import { ticketAgency } from './kinds/ticketAgency.ts'
import { tourCounter, tourGroups, tourOperator, tourVouchers } from './kinds/tourOperator.ts'
import { walletShop } from './kinds/wallet.ts'

export interface Kind {
  businessType: BusinessType
  counterOf(shop: ShopController): Counter
}

export const kinds: Record<string, Kind> = {
  'general store': { businessType: 'general', counterOf: mainShell },
  garments: { businessType: 'garments', counterOf: mainShell },
  electric: { businessType: 'voltaq', counterOf: mainShell },
  distributor: { businessType: 'distributor', counterOf: mainShell },
  computer: { businessType: 'computer', counterOf: mainShell },
  'mobile shop, accessories': { businessType: 'mobile', counterOf: accessories },
  'mobile shop, phones': { businessType: 'mobile', counterOf: phones },
  wallet: { businessType: 'easypaisa', counterOf: walletShop },
  hardware: { businessType: 'hardware', counterOf: hardwareShop },
  'auto parts': { businessType: 'autoparts', counterOf: autoPartsShop },
  pharmacy: { businessType: 'medical', counterOf: pharmacyShop },
  restaurant: { businessType: 'dinaro', counterOf: restaurant },
  'print shop': { businessType: 'inkvora', counterOf: printShop },
  'air tickets': { businessType: 'airvane', counterOf: ticketAgency },
  'tour operator, tickets': { businessType: 'caravo', counterOf: tourOperator },
  'tour operator, groups': { businessType: 'caravo', counterOf: tourGroups },
  'tour operator, vouchers': { businessType: 'caravo', counterOf: tourVouchers },
  'tour operator, counter': { businessType: 'caravo', counterOf: tourCounter },
}

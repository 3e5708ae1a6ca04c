import { coreData } from '#core/data.ts'
import type { Data } from '#core/database/operations.ts'
import { autoPartsData } from '#editions/autoparts/data.ts'
import { garmentsData } from '#editions/generalStore/garments/data.ts'
import { hardwareData } from '#editions/hardware/data.ts'
import { mobileData } from '#editions/mobile/data.ts'
import { pharmacyData } from '#editions/pharmacy/data.ts'
import { printShopData } from '#editions/printShop/data.ts'
import { restaurantData } from '#editions/restaurant/data.ts'
import { sharedData } from '#editions/shared/data.ts'
import { ticketAgencyData } from '#editions/ticketAgency/data.ts'
import { tourOperatorData } from '#editions/tourOperator/data.ts'
import { walletData } from '#editions/wallet/data.ts'

/** Everything the database worker knows. Imported statically, so that nothing is stored before its rules are loaded. */
export const allData: readonly Data[] = [
  coreData,
  sharedData,
  // the editions, one a line
  ticketAgencyData,
  autoPartsData,
  tourOperatorData,
  garmentsData,
  hardwareData,
  printShopData,
  pharmacyData,
  mobileData,
  restaurantData,
  walletData,
]

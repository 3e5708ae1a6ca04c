import { autoPartsShop } from '#editions/autoparts/edition.ts'
import { computerShop } from '#editions/computer/edition.ts'
import { generalStore, plainStore } from '#editions/generalStore/edition.ts'
import { garments } from '#editions/generalStore/garments/edition.ts'
import { hardwareShop } from '#editions/hardware/edition.ts'
import { mobileShop } from '#editions/mobile/edition.ts'
import { pharmacyShop } from '#editions/pharmacy/edition.ts'
import { printShop } from '#editions/printShop/edition.ts'
import { restaurant } from '#editions/restaurant/edition.ts'
import { ticketAgency } from '#editions/ticketAgency/edition.ts'
import { tourOperator } from '#editions/tourOperator/edition.ts'
import { walletShop } from '#editions/wallet/edition.ts'
import type { Editions } from '#shell/Edition.ts'

/** The edition of each business kind. */
export const editions: Editions = {
  general: generalStore,
  mobile: mobileShop,
  garments,
  easypaisa: walletShop,
  computer: computerShop,
  voltaq: plainStore,
  distributor: plainStore,
  airvane: ticketAgency,
  inkvora: printShop,
  dinaro: restaurant,
  hardware: hardwareShop,
  medical: pharmacyShop,
  autoparts: autoPartsShop,
  caravo: tourOperator,
}

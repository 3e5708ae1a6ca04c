/*
 * Builds the menu link that goes into a table's QR code, from the server address in the
 * preferences and the key in the restaurant settings. It also tells whether that address can be
 * opened from another device, so the dialogs can warn.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { apiBaseUrl, isOnThisComputer } from '#core/sync/client/apiBaseUrl.ts'
import { restaurantSettingsOf } from '../settings/settings.ts'
import type { DiningTable } from './table.ts'

const serverAddress = (shop: ShopController) => apiBaseUrl(shop.prefs.serverUrl)

/** What a guest's phone opens. Without a table it only shows the menu. */
export function tableMenuLink(shop: ShopController, table?: DiningTable): string {
  // Only an ending of api/ is replaced: shop/api/ becomes shop/menu/. An address with another
  // ending is kept as it is.
  const base = serverAddress(shop).replace(/api\/$/, 'menu/')
  // The key is inserted without a check; the dialogs make sure it exists before they ask for a
  // link.
  return `${base}?s=${restaurantSettingsOf(shop).qrKey}${table ? `&t=${table.uid}` : ''}`
}

export const guestsReachServer = (shop: ShopController): boolean => !isOnThisComputer(serverAddress(shop))

export const guestsCannotReach =
  'Aap ka server sirf is computer par hai, customers ke phone yeh link nahi khol sakte. Pehle internet par apna Tallivo server chalayein, us ka address Settings mein likhein, phir cards print karein.'

import type { Customer } from '../records/party.ts'
import { moneyText } from '../records/receipt.ts'
import type { ShopController } from './ShopController.ts'
import { settingsOf } from './shopOptions.ts'

/** The shop's message to a customer who owes, with his name and what he owes. */
export const udhaarReminder = (shop: ShopController, { name, balanceToGet }: Customer): string =>
  settingsOf(shop)
    .reminderText.replaceAll('{name}', () => name)
    .replaceAll('{amount}', () => moneyText(shop.prefs.currencySymbol, balanceToGet))
    .replaceAll('{shop}', () => shop.prefs.text('business_name').trim() || 'Tallivo')

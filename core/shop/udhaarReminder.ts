import { amountText } from '../records/amountText.ts'
import type { Customer } from '../records/party.ts'
import type { ShopController } from './ShopController.ts'
import { settingsOf } from './shopOptions.ts'

/** The shop's message to a customer who owes, with his name and what he owes. */
export const udhaarReminder = (shop: ShopController, { name, balanceToGet }: Customer): string =>
  settingsOf(shop)
    .reminderText.replaceAll('{name}', () => name)
    .replaceAll('{amount}', () => `Rs ${amountText(balanceToGet)}`)
    .replaceAll('{shop}', () => shop.prefs.text('business_name').trim() || 'Tallivo')

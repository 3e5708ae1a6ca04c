import { type DocOf, docFamily } from '../database/documents/docFamily.ts'
import { asMap, decimal, type Field, flag, integer, looseDecimal, readFields } from '../database/field.ts'
import { readStickerSettings, type StickerSettings } from '../products/stickerSettings.ts'

const defaultReminder =
  'Assalam-o-Alaikum {name}! Aap ke zimme {amount} baqi hain. Meharbani farma kar jald ada kar dein. Shukriya, {shop}'

const reminderText: Field<string> = {
  read: (value) => (typeof value === 'string' && value.trim() !== '' ? value : defaultReminder),
}

const accounts: Field<string[]> = {
  read: (value) =>
    Array.isArray(value) ? value.map((name) => (typeof name === 'string' ? name.trim() : '')).filter(Boolean) : [],
}

const commissions: Field<Record<string, number>> = {
  read: (value) =>
    Object.fromEntries(Object.entries(asMap(value)).map(([name, percent]) => [name, looseDecimal().read(percent)])),
}

const stickers: Field<StickerSettings> = { read: readStickerSettings }

const fields = {
  /** udhaar limit of customers without one of their own; 0: none */
  defaultLimit: decimal(),
  /** refuse an udhaar bill above the limit instead of asking */
  blockOverLimit: flag(),
  /** udhaar this many days old counts as old */
  remindDays: integer(15),
  /** an expiry date this near counts as soon */
  expiryDays: integer(30),
  /** {name}, {amount} and {shop} are filled in */
  reminderText,
  /** the accounts offered for split payments */
  accounts,
  /** the counter's strip about the chosen item */
  infoPatti: flag(true),
  /** charges, remarks and salesman at the checkout */
  extras: flag(true),
  split: flag(true),
  /** no discount above the bill's profit */
  discLock: flag(),
  gstOn: flag(),
  billUrdu: flag(),
  billMrp: flag(),
  /** the customer's purchases of the month on the bill */
  monthTotal: flag(),
  /** commission percent by salesman, the names in lower case */
  comm: commissions,
  stk: stickers,
}

/** The store's counter, bill, udhaar and label options: one document. */
export const shopSettings = docFamily('offers', 'st_cfg', fields)
export const shopSettingsUid = 'st_cfg'

export type ShopSettings = Omit<DocOf<typeof shopSettings>, 'uid' | 'updatedAt'>

export const readShopSettings = (data?: unknown): ShopSettings => readFields(fields, asMap(data))

/** The options that only a full counter has, switched off. */
export const fullCounterOff = {
  infoPatti: false,
  extras: false,
  split: false,
  discLock: false,
  gstOn: false,
  billUrdu: false,
  billMrp: false,
  monthTotal: false,
} satisfies Partial<ShopSettings>

/** The accounts to choose from for a part that is not paid in cash. */
export const splitAccounts = (settings: ShopSettings): readonly string[] =>
  settings.accounts.length > 0 ? settings.accounts : ['EasyPaisa', 'JazzCash', 'Bank']

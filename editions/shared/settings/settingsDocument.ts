import type { DocCollection } from '#core/database/documents/collections.ts'
import { type Doc, type DocFamily, docFamily } from '#core/database/documents/docFamily.ts'
import { liveDoc } from '#core/database/documents/documents.ts'
import { type Field, type Fields, list, looseText, type ValuesOf } from '#core/database/field.ts'
import { memoize } from '#core/database/memoize.ts'
import type { Tx } from '#core/database/Tx.ts'
import { kinds, ownerLoginKeys } from '#core/kinds.ts'
import { moneyText, type ReceiptData } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { kindOf } from '#core/shop/shopOptions.ts'

/**
 * The one document that holds a kind's settings. List it in the `families` of the kind's `data.ts`. An older copy of the
 * shop never brings back the owner's older password.
 */
export const settingsDocument = <F extends Fields>(collection: DocCollection, fields: F, key = 'set_main') =>
  docFamily(collection, key, fields, { keptOnRestore: ownerLoginKeys(collection) as (string & keyof ValuesOf<F>)[] })

/** Who the shop is: the fields that most kinds' settings begin with. */
export const profileFields = { shop: looseText(), tagline: looseText(), address: looseText(), phone: looseText() }

export type Profile = Record<keyof typeof profileFields, string>

/** A list of names, which are the usual ones until the shop stores its own. */
export const nameList = (usual: readonly string[] = []): Field<string[]> => {
  const names = list(looseText())
  return { read: (value) => (Array.isArray(value) ? names.read(value).filter(Boolean) : [...usual]) }
}

/** The names in a text that was typed with commas between them. */
export const commaList = (text: string): string[] =>
  text
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean)

const defaults = memoize(({ collection, prefix, read }: DocFamily) =>
  read({ collection, uid: prefix, updatedAt: 0, data: {} }),
)

/** The settings on the page; the defaults while none are stored. It is the same object until they change. */
export const settingsOf = <V>(shop: ShopController, family: DocFamily<V>): Doc<V> =>
  shop.docs.get(family, family.prefix) ?? (defaults(family) as Doc<V>)

/** The settings inside an operation. */
export const storedSettings = <V>(tx: Tx, family: DocFamily<V>): Doc<V> =>
  liveDoc(tx, family, family.prefix) ?? (defaults(family) as Doc<V>)

/** Stores the given keys and leaves all others as they are. */
export const updateSettings = <V>(shop: ShopController, family: DocFamily<V>, values: NoInfer<Partial<V>>) =>
  shop.db.upsertDoc(family.write(values))

/** The head of every paper. Spread it into `receiptData({ ...letterhead, … })`. */
export type Letterhead = Pick<ReceiptData, 'businessType' | 'shopName' | 'tagline' | 'address' | 'phone' | 'currency'>

/** The shop as its settings name it; what they leave empty is taken from the sign-up. */
export function letterheadOf(shop: ShopController, settings: Partial<Profile>): Letterhead {
  const businessType = kindOf(shop)
  return {
    businessType,
    shopName: settings.shop || shop.profile?.shopName || shop.prefs.businessName,
    tagline: settings.tagline || kinds[businessType].tagline,
    address: settings.address || (shop.profile?.city ?? ''),
    phone: settings.phone || (shop.profile?.mobile ?? ''),
    currency: shop.prefs.text('currency_symbol') || 'Rs',
  }
}

/** An amount in the shop's currency, for a text that an operation writes. On the page it is the kit's `money`. */
export const shopMoney = (tx: Tx, amount: number): string =>
  moneyText(String(tx.getPreference('currency_symbol') || 'Rs.'), amount)

/*
 * Opens a form with the switches that decide how the shop sells and prints. The settings as they
 * were at the opening serve three times: they fill the form, they are the base for merging the
 * accounts, and they show which values were changed. Just those changes are written, to the one
 * settings document of the shop.
 */
import { changedValues } from '#core/database/documents/docFamily.ts'
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { type ShopSettings, shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'

type Key = keyof Pick<
  ShopSettings,
  'infoPatti' | 'extras' | 'split' | 'discLock' | 'gstOn' | 'billUrdu' | 'billMrp' | 'monthTotal'
>

/**
 * A new switch needs its key in Key and a row here; the form's values and its fields are both made
 * from this list, in this order.
 */
const switches: readonly [key: Key, label: string, detail: string][] = [
  ['infoPatti', 'Item info patti', 'Stock, khareed, sale, WS, pichli rate – qty dialog mein'],
  ['extras', 'Mazeed: charges, remarks, salesman', 'Delivery / packing charges, note aur salesman checkout mein'],
  ['split', 'Split payment', 'Kuch cash + kuch EasyPaisa / bank ek hi bill mein'],
  ['discLock', 'Discount munafe se zyada nahi', 'Bill par discount, munafe se zyada ho to bill nahi banega'],
  ['gstOn', 'GST / tax bill par', 'Product form ka GST % bill mein jama hoga'],
  ['billUrdu', 'Urdu naam bill par', 'Item ke neeche Urdu naam (product form se)'],
  ['billMrp', 'MRP + bachat bill par', 'Item par MRP aur neeche "Aap ki bachat"'],
  ['monthTotal', 'Is mahine ki khareedari bill par', 'Customer ka is mahine ka kul bill neeche likha aaye (loyalty)'],
]

/** How counter, checkout and printed bill behave, on all devices of the shop. */
export async function openCounterSettings(shop: ShopController): Promise<void> {
  // Kept as it was at the opening; do not read it anew when saving, or changes made elsewhere
  // could not be told from those typed here.
  const settings = settingsOf(shop)
  const own = Object.fromEntries(switches.map(([key]) => [key, settings[key]])) as Pick<ShopSettings, Key>
  await openForm({
    title: 'Counter aur bill',
    values: { ...own, accounts: settings.accounts.join(', ') },
    // The accounts field is shown while split payment is on. Switching it off hides the field but
    // keeps the text, so the accounts are not lost on saving.
    fields: ({ values, set }) =>
      switches.map(([key, label, detail]) => (
        <Stack key={key} gap={8}>
          <Switch label={label} detail={detail} on={values[key]} onChange={(on) => set({ [key]: on })} />
          {key === 'split' && values.split && (
            <TextField
              label="Bank / wallet accounts (comma se alag)"
              isPrivate
              value={values.accounts}
              onChange={(accounts) => set({ accounts })}
            />
          )}
        </Stack>
      )),
    save: async ({ accounts, ...chosen }) => {
      // "A, , B" becomes A, an empty name and B; the empty one is dropped before the list is
      // merged with the accounts as they are now.
      const names = accounts.split(',').map((name) => name.trim())
      const typed = {
        ...chosen,
        accounts: withNewer(names.filter(Boolean), settings.accounts, settingsOf(shop).accounts),
      }
      // Write only what was changed here: another device may have changed the rest meanwhile.
      const changes = changedValues<Partial<ShopSettings>>(settings, typed)
      return refusalOf(await shop.db.upsertDoc(shopSettings.write(changes, shopSettingsUid)))
    },
    saved: 'Settings save ho gayin',
  })
}

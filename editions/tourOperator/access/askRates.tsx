import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { agencyCalls } from './agency.ts'
import { currentAgencyUser, isAdmin } from './agencyUser.ts'
import { agencySettings, noRateFor, type RateKey, rateKeyOf, usualRates } from './settings.ts'

/** "SAR Rate" */
export const rateLabel = (key: RateKey): string => `${key.slice(0, 3).toUpperCase()} Rate`

/** Today's rates as a small form. */
export function showRates(shop: ShopController, keys: readonly RateKey[], subtitle?: string) {
  const settings = settingsOf(shop, agencySettings)
  return openForm<Record<string, string>>({
    title: 'Aaj ka rate (Rs.)',
    subtitle,
    values: Object.fromEntries(keys.map((key) => [key, settings[key]])),
    fields: (form) => (
      <Panes stackBelow={0}>
        {keys.map((key, at) => (
          <NumberField
            key={key}
            measure
            label={rateLabel(key)}
            hint={usualRates[key]}
            autoFocus={at === 0}
            {...bound(form, key)}
          />
        ))}
      </Panes>
    ),
    save: async (typed) => refusalOf(await agencyCalls(shop).saveSettings(typed)),
  })
}

/**
 * Asks for the rates of these currencies that nobody has typed yet: a usual rate must not make the first real amount. Only an Admin
 * may type them. Gives what is still missing afterwards.
 */
export async function askRates(shop: ShopController, currencies: readonly string[]): Promise<string | undefined> {
  const user = currentAgencyUser(shop)
  const missing = () => {
    const settings = settingsOf(shop, agencySettings)
    return [...new Set(currencies)].flatMap((code) => rateKeyOf(code) ?? []).filter((key) => !settings[key])
  }
  const codes = missing().map((key) => key.slice(0, 3).toUpperCase())
  if (codes.length === 0) return undefined
  if (!user || !isAdmin(user)) return noRateFor(codes[0])
  await showRates(shop, missing(), `Yahan raqam ${codes.join(' aur ')} mein likhi hai, rupay mein nahi.`)
  return missing()
    .map((key) => `${rateLabel(key)} likhein`)
    .at(0)
}

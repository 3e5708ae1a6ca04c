/*
 * Lets the agency retype a chosen set of its currency rates in a small form. The fields start from
 * the settings document, and what is typed goes back through `saveSettings`, with the outcome
 * passed to the form by `refusalOf`.
 */
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#editions/shared/settings/settingsDocument.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { agencyCalls } from './agency.ts'
import { agencySettings, type RateKey, usualRates } from './settings.ts'

/** "SAR Rate" */
export const rateLabel = (key: RateKey): string => `${key.slice(0, 3).toUpperCase()} Rate`

/** Today's rates as a small form. */
export function showRates(shop: ShopController, keys: readonly RateKey[]) {
  const settings = settingsOf(shop, agencySettings)
  return openForm<Record<string, string>>({
    title: 'Aaj ka rate (Rs.)',
    values: Object.fromEntries(keys.map((key) => [key, settings[key]])),
    // The usual rate is only a hint. While a field is empty `rateOf` counts with that same figure,
    // 282.00 for `usd_rate`; pounds and euros have no hint.
    fields: (form) => (
      <Panes stackBelow={0}>
        {keys.map((key, at) => (
          <NumberField
            key={key}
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

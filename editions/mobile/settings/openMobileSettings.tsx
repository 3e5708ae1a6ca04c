/*
 * Opens a sheet in which the shop edits its mobile switches, one change at a time. The sheet reads
 * the stored settings through `mobileSettings`, not the effective ones from `mobileFeatures`, so
 * it displays what was chosen rather than the switched-off values. A control's change handler
 * hands only its own field to `save`, which adds the document's `kind` and sends the update. While
 * `on` is false just the master switch is displayed; the other controls return with the stored
 * values once it is set again.
 */
import { accepted } from '#core/database/refusal.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { type MobileShopSettings, mobileSettings } from './mobileSettings.ts'

export const openMobileSettings = (): Promise<void> =>
  openSheet({ title: 'Mobile Shop Settings', icon: 'settings', width: 560, content: () => <MobileShopSettingsSheet /> })

/**
 * Each row is a settings key, a label and an optional detail, in display order. `as const` keeps
 * the keys as literals, so `settings[key]` is typed by its field; a key added here has to name a
 * true/false setting.
 */
const switches = [
  ['shopProfit', 'Shop copy par khareed / munafa', 'Sirf dukaan wali copy par'],
  ['privacy', 'Counter par khareed chhupayein', 'Customer ke saamne khareed qeemat nazar na aaye'],
  ['photos', 'Photos', 'Purana phone, CNIC, repair se pehle / baad'],
  ['iqrarAsk', 'Iqrar nama poochein', 'Purana phone save karte hi'],
  ['pattern', 'Repair: pattern lock / PIN', undefined],
  ['checklist', 'Repair: check list + saath diya', undefined],
  [
    'keys',
    'Shortcut keys (PC)',
    'Ctrl / Alt + letter (Alt+M IMEI, Alt+H hold, Ctrl+S bill) - Settings > Shortcut Keys se badlein',
  ],
] as const

/**
 * The two dropdowns clamp with `Math.min(…, 2)`, because a larger stored count would match no
 * choice. A stored 3 is displayed as 2, and the 3 stays stored until the user picks something.
 */
const copies = [
  { value: 1, label: '1 copy' },
  { value: 2, label: '2 (customer + dukaan)' },
]
/**
 * 0 is falsy, so it gets the label "Band" while the others display their own digits. A stored
 * value outside this list, such as 4, is not clamped and matches no choice.
 */
const sellerCounts = [0, 1, 2, 3, 5].map((value) => ({ value, label: value ? String(value) : 'Band' }))

function MobileShopSettingsSheet() {
  const shop = useShopController()
  const settings = useSettings(mobileSettings)
  // `values` is spread after `kind` and holds just the changed field, so a change to one control
  // does not send the others' values along.
  const save = async (values: Partial<MobileShopSettings>) =>
    accepted(await updateSettings(shop, mobileSettings, { kind: 'meta', ...values }))
  return (
    <Stack gap={16}>
      <Switch
        label="Naye features ON"
        detail="Photos, iqrar nama, 2 raseed, pattern, shortcut keys"
        on={settings.on}
        onChange={(on) => save({ on })}
      />
      {settings.on && (
        <>
          <Panes>
            <Dropdown
              label="Mobile bill: raseed copies"
              choices={copies}
              value={Math.min(settings.saleCopies, 2)}
              onChange={(saleCopies) => save({ saleCopies })}
            />
            <Dropdown
              label="Repair job slip: copies"
              choices={copies}
              value={Math.min(settings.repairCopies, 2)}
              onChange={(repairCopies) => save({ repairCopies })}
            />
          </Panes>
          {switches.map(([key, label, detail]) => (
            <Switch key={key} label={label} detail={detail} on={settings[key]} onChange={(on) => save({ [key]: on })} />
          ))}
          <Dropdown
            label="Aik CNIC se kitne phone par alert"
            help="Pichle 30 din mein"
            choices={sellerCounts}
            value={settings.sellerAlertCount}
            onChange={(sellerAlertCount) => save({ sellerAlertCount })}
          />
        </>
      )}
    </Stack>
  )
}

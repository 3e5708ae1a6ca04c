/*
 * Lets the user set the language, the look and sounds, selling beyond the stock, and the shortcut
 * keys. A language chip writes `selected_language` to the preferences, and the section reads the
 * result back as `prefs.language`. The stock switch gives no `usual`, so it stands at off until
 * the user changes it.
 */
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openShortcutPage } from '#kit/shortcuts/ShortcutCustomiser.tsx'
import { uiLanguages, uiText } from '#kit/texts/uiText.ts'
import { Text } from '#kit/typography/Text.tsx'
import { LookSwitches } from './LookSwitches.tsx'
import { SettingsRow } from './SettingsRow.tsx'
import { PreferenceSwitch, SettingsControl, SettingsSection } from './SettingsSection.tsx'

/**
 * Built once when the module loads, as the languages are fixed. The cast widens each code to a
 * plain string for the chips.
 */
const languages = uiLanguages.map(({ code, name }) => ({ value: code as string, label: name }))

/** Language, look and sound of the program, and whether it sells what is not in stock. */
export function GeneralSection() {
  const { prefs } = useShopController()
  // Heading, chip label and note are looked up with this one value, so they stay in the same
  // language.
  const language = useShop((shop) => shop.prefs.language)
  return (
    <SettingsSection title="General">
      <SettingsControl>
        <Stack gap={8}>
          <Text>{uiText('language', language)}</Text>
          <Chips
            label={uiText('language', language)}
            choices={languages}
            value={language}
            onChange={(code) => prefs.set({ selected_language: code })}
          />
          <Text size="label">{uiText('language_note', language)}</Text>
        </Stack>
      </SettingsControl>
      <LookSwitches />
      <PreferenceSwitch
        name="allow_negative_stock"
        label="Stock khatam ho to bhi bechein"
        detail="Stock minus mein chala jata hai, khareed darj karne par poora ho jata hai"
      />
      <SettingsRow icon="keyboard" title="Shortcut Keys" detail="Har kaam ki apni key" onOpen={openShortcutPage} />
    </SettingsSection>
  )
}

/*
 * Offers the switches for dark mode, animations and sounds. Animations and sounds count as on
 * until changed, dark mode as off.
 */
import { say } from '#core/formats/say.ts'
import { useLook } from '#kit/theme/KitProvider.tsx'
import { PreferenceSwitch } from './SettingsSection.tsx'

/** Look and sound of this device, the same in the settings of every kind. */
export function LookSwitches() {
  // `useLook` stands first in the condition, so the hook runs on every render, whether or not dark
  // mode is allowed.
  return (
    <>
      {useLook().darkAllowed && <PreferenceSwitch name="ui_dark_mode" label="Dark mode" />}
      <PreferenceSwitch
        name="ui_animations"
        label="Animations"
        detail={say('Keep them off on an old computer', 'Purane computer par band rakhein')}
        usual
      />
      <PreferenceSwitch
        name="ui_sounds"
        label={say('Sounds', 'Awazein')}
        detail={say('On saving, payments and mistakes', 'Bill, payment aur ghalti par awaz')}
        usual
      />
    </>
  )
}

import { useShop, useShopController } from '../../core/shop/useShop.ts'
import { Switch } from '../../kit/buttons/Switch.tsx'
import { SettingsControl } from './SettingsControl.tsx'

interface Props {
  name: string
  label: string
  detail?: string
  /** how it stands until the user changes it */
  usual?: boolean
}

/** A setting of this device that is on or off. */
export function PreferenceSwitch({ name, label, detail, usual = false }: Props) {
  const { prefs } = useShopController()
  const on = useShop((shop) => shop.prefs.flag(name, usual))
  return (
    <SettingsControl>
      <Switch label={label} detail={detail} on={on} onChange={(next) => prefs.set({ [name]: next })} />
    </SettingsControl>
  )
}

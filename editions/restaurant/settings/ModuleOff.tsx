/*
 * Shows a warning box while a restaurant module is switched off and gives the owner a button that
 * saves the setting as on.
 */
import { accepted } from '#core/database/refusal.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { restaurantCalls } from '../calls.ts'
import { useStaffUser } from '../staff/access.ts'
import { restaurantSettings } from './settings.ts'

/**
 * module is the key under which the setting is both read and saved; name is only the text shown.
 */
interface Props {
  module: 'qrOrders' | 'inventory' | 'purchasing'
  name: string
}

/** Says on a module's page that it is switched off, and lets the owner switch it on. */
export function ModuleOff({ module, name }: Props) {
  const shop = useShopController()
  const isOwner = useStaffUser()?.role === 'owner'
  // Renders nothing once the module is on, so a page can include this without testing the setting
  // itself.
  if (useSettings(restaurantSettings)[module]) return null
  const switchOn = async () => accepted(await restaurantCalls(shop).saveRestaurantSettings({ [module]: true }))
  return (
    <InfoBox tone="warning" action={isOwner && <Button label="On karein" size="small" onPress={switchOn} />}>
      {name} band hai.
    </InfoBox>
  )
}

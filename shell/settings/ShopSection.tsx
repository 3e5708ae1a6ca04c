/*
 * Draws a settings row that opens the profile form and, once the kind of business is known, a
 * second row that names it. The texts and the logo are read through useShop selectors, while the
 * controller is only handed on to editShopProfile.
 */
import { kinds } from '#core/kinds.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { editShopProfile } from './editShopProfile.tsx'
import { SettingsRow } from './SettingsRow.tsx'
import { SettingsSection } from './SettingsSection.tsx'

/** The shop's profile and its kind of business. */
export function ShopSection() {
  const shop = useShopController()
  // The || also replaces an empty name, so the row is never left without a title.
  const name = useShop(({ prefs }) => prefs.businessName || 'Tallivo')
  const phone = useShop(({ prefs }) => prefs.businessPhone)
  const email = useShop(({ account }) => account.email)
  const logo = useShop(shopLogo)
  // While this is unset the second row is left out, because kinds[kind] and themeFor(kind) need a
  // real kind.
  const kind = useShop(({ businessKind }) => businessKind)
  return (
    <SettingsSection>
      <SettingsRow
        icon="store"
        picture={logo && <ShopLogo logo={logo} kind={kind} size={36} />}
        title={name}
        detail={`${email}\n${phone}`}
        onOpen={() => editShopProfile(shop)}
      />
      {kind && (
        <SettingsRow
          picture={<FeatureIcon name={themeFor(kind).icon} size={32} colour="var(--kind)" />}
          title={`Karobar: ${kinds[kind].longName} (fixed)`}
          detail="Account ka karobar tabdeel nahi hota"
        />
      )}
    </SettingsSection>
  )
}

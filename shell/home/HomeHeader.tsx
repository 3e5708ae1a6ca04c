/*
 * Draws the top bar of the home and gathers what its chips report. The common alerts come first,
 * followed by the list from useHomeAlerts, which joins the sync state with the kind's own rows.
 * This merged list gives both the count on the alerts chip and the rows that open from it, so the
 * two agree.
 */
import { kinds } from '#core/kinds.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { Glyph } from '#kit/icons/Glyph.tsx'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { openAlerts } from '#kit/menus/openAlerts.tsx'
import { StatusChips } from '#kit/menus/StatusChips.tsx'
import { openTab } from '#kit/shells/openTab.ts'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { useCloudState, useWifiState } from '../main/CloudSyncChip.tsx'
import { openMainDrawer } from '../main/MainDrawer.tsx'
import css from './HomeHeader.module.css'
import { type HomeAlert, useHomeAlerts } from './homeAlerts.ts'
import { useCommonAlerts } from './useCommonAlerts.ts'

/** The shop's name, the button for the drawer, and the chips for Wi-Fi, cloud and alerts. */
export function HomeHeader({ ownAlerts }: { ownAlerts: readonly HomeAlert[] }) {
  const kind = useShop(kindOf)
  // The fallback also covers an empty name, which ?? would let through.
  const name = useShop(({ prefs }) => prefs.businessName || 'Tallivo')
  // Without a logo the menu button shows the icon of the kind's theme.
  const logo = useShop(shopLogo)
  const cloud = useCloudState()
  const common = useCommonAlerts()
  // useHomeAlerts is a hook although it sits inside a spread, so this line must run on every
  // render.
  const alerts = [...common.alerts, ...useHomeAlerts(ownAlerts)]
  return (
    <header className={css.header}>
      <button type="button" className={css.menu} title="Menu" aria-label="Menu" onClick={openMainDrawer}>
        {logo ? (
          <ShopLogo logo={logo} kind={kind} size={42} />
        ) : (
          <FeatureIcon name={themeFor(kind).icon} size={32} onGradient />
        )}
        <span className={css.sign}>
          <Glyph name="menu" size={14} />
        </span>
      </button>
      <div className={css.names}>
        <h1>{name}</h1>
        <span className={css.chip}>
          {kinds[kind].emoji} {kinds[kind].shortName}
        </span>
      </div>
      <StatusChips
        dark
        wifi={useWifiState()}
        cloud={cloud}
        alerts={{
          count: alerts.length,
          asDot: true,
          // The common alerts get the first say: if see returns something truthy the target is
          // dealt with, otherwise it opens as a tab.
          open: () =>
            openAlerts({ title: 'Alerts', alerts, onOpen: (target) => common.see(target) || openTab(target) }),
        }}
      />
    </header>
  )
}

/*
 * Draws the side drawer: the shop's logo, name and account on top, and below them its tools in
 * titled groups. `drawerMenu` decides which groups and commands there are, from the editions, the
 * kind and the features of the shop. A pressed row does not run its command itself but hands it to
 * the `close` function of `openDrawer`.
 */
import { kinds } from '#core/kinds.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { NewMark } from '#kit/menus/Badge.tsx'
import { openDrawer } from '#kit/shells/openDrawer.tsx'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { Text } from '#kit/typography/Text.tsx'
import { useEditions } from '../Edition.ts'
import { drawerMenu } from '../menu/drawerMenu.ts'
import css from './MainDrawer.module.css'

/** Opens the drawer with all tools of the shop. */
export const openMainDrawer = (): Promise<void> => openDrawer((close) => <MainDrawer onChoose={close} />)

/**
 * `onChoose` takes the command's `open` function uncalled. Calling `open` in the row instead would
 * start the command without telling the drawer that a choice was made.
 */
function MainDrawer({ onChoose }: { onChoose: (chosen: () => void) => void }) {
  const shop = useShopController()
  const editions = useEditions()
  // The kind and the features are read through `useShop`, so that the menu follows a change in
  // them.
  const kind = useShop(kindOf)
  const features = useShop((shop) => shop.features)
  return (
    <div className={css.drawer}>
      <DrawerHead />
      <nav className={css.rows} aria-label="Sab tools">
        {drawerMenu(editions, kind, features, shop).map(({ title, commands }) => (
          <section key={title} aria-label={title}>
            <Text as="h3" size="caption">
              {title}
            </Text>
            {commands.map(({ id, icon, label, isNew, open }) => (
              <button key={id} type="button" className={css.row} data-command={id} onClick={() => onChoose(open)}>
                <FeatureIcon name={icon} size={24} />
                <span>{label}</span>
                {isNew && <NewMark />}
              </button>
            ))}
          </section>
        ))}
      </nav>
      <footer className={css.foot}>Tallivo • Dukaan ka hisaab, aasaan</footer>
    </div>
  )
}

/**
 * Each part of the head has something to show for a new shop: without a logo the icon of the kind
 * stands in its place.
 */
function DrawerHead() {
  const kind = useShop(kindOf)
  const logo = useShop(shopLogo)
  // `||` and not `??`, because an empty name must also give way: '' shows as 'Tallivo'.
  const name = useShop(({ prefs }) => prefs.businessName || 'Tallivo')
  const email = useShop(({ account }) => account.email)
  return (
    <header className={css.head}>
      <div className={css.logo}>
        {logo ? (
          <ShopLogo logo={logo} kind={kind} size={56} />
        ) : (
          <FeatureIcon name={themeFor(kind).icon} size={42} onGradient />
        )}
      </div>
      <h2>{name}</h2>
      <p>{email}</p>
      <span className={css.kind}>{kinds[kind].shortName.toUpperCase()}</span>
    </header>
  )
}

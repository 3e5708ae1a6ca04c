/*
 * Stacks the settings sections on one page, with the program version at the foot. Most sections
 * fetch their own state from the shop; the screen itself decides about the two that depend on the
 * account, counter settings and support. Both are looked up through `useMenu`, so they follow the
 * same menu as the rest of the shell.
 */
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Page } from '#kit/frame/Page.tsx'
import { uiText } from '#kit/texts/uiText.ts'
import { useEdition } from '../Edition.ts'
import { openEntry } from '../menu/MenuEntry.ts'
import { shellEntries } from '../menu/shellEntries.ts'
import { useMenu } from '../menu/useMenu.ts'
import { programVersion } from '../programVersion.ts'
import { BackupSection } from './BackupSection.tsx'
import { CloudSection } from './CloudSection.tsx'
import { confirmSignOut } from './confirmSignOut.tsx'
import { GeneralSection } from './GeneralSection.tsx'
import { LogoTile } from './LogoTile.tsx'
import { openReceiptPreview } from './openReceiptPreview.tsx'
import { PrinterSection } from './PrinterSection.tsx'
import css from './Settings.module.css'
import { SettingsRow } from './SettingsRow.tsx'
import { SettingsSection } from './SettingsSection.tsx'
import { ShopSection } from './ShopSection.tsx'
import { WifiSection } from './WifiSection.tsx'

/** The settings of the shop and of this device. */
export function SettingsScreen() {
  const shop = useShopController()
  // Handed to the receipt preview together with the shop.
  const edition = useEdition()
  const { commands, target } = useMenu()
  // An empty list leaves `support` undefined, and its section is then left out.
  const [support] = commands([shellEntries.support])
  // The section takes its label and icon from this entry, so it matches the menu. Without an entry
  // there is no section.
  const counter = target('counterSettings')
  const language = useShop(({ prefs }) => prefs.language)
  // The entry alone is not enough: a kind without the full counter gets no section for charges,
  // split payment and GST, even if the menu has the entry.
  const isFull = useShop(traitsOf).hasFullCounter
  return (
    <Page title={uiText('settings', language)}>
      <div className={css.sections}>
        <ShopSection />
        <SettingsSection title="Dukaan ka logo (receipt par)">
          <LogoTile onPreview={() => openReceiptPreview(shop, edition)} />
        </SettingsSection>
        <GeneralSection />
        {counter && isFull && (
          <SettingsSection title={counter.label}>
            <SettingsRow
              icon={counter.icon}
              title="Charges, split payment, GST"
              detail="Checkout mein kya aaye aur bill par kya chhape"
              onOpen={() => openEntry(counter)}
            />
          </SettingsSection>
        )}
        <PrinterSection />
        {support && (
          <SettingsSection title="Help / Support">
            <SettingsRow
              icon="help"
              title={support.label}
              detail="Sawal poochein ya masla batayein"
              onOpen={support.open}
            />
          </SettingsSection>
        )}
        <WifiSection />
        <CloudSection />
        <BackupSection />
        <SettingsSection title="Account">
          <SettingsRow
            icon="logout"
            title="Sign out"
            detail="Pehle baqi tabdeeliyan server par jati hain"
            danger
            onOpen={() => confirmSignOut(shop)}
          />
        </SettingsSection>
      </div>
      <p className={css.foot}>Tallivo v{programVersion}</p>
    </Page>
  )
}

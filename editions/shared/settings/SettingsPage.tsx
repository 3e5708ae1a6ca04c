import type { ReactNode } from 'react'
import { say } from '#core/formats/say.ts'
import { kinds } from '#core/kinds.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { kindOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { openShortcutPage } from '#kit/shortcuts/ShortcutCustomiser.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { programVersion } from '#shell/programVersion.ts'
import { CloudSection } from '#shell/settings/CloudSection.tsx'
import { CopyRows } from '#shell/settings/CopyRows.tsx'
import { confirmSignOut } from '#shell/settings/confirmSignOut.tsx'
import { LogoTile } from '#shell/settings/LogoTile.tsx'
import { LookSwitches } from '#shell/settings/LookSwitches.tsx'
import { SettingsRow } from '#shell/settings/SettingsRow.tsx'
import { SettingsControl, SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { commonEntries } from '../shell/menu.tsx'
import { letterheadOf, type Profile } from './settingsDocument.ts'
import { editSettings, type SettingField, type SettingRows } from './useSettings.tsx'

interface Props {
  subtitle?: string
  /** the kind's own `SettingsSection`s */
  children: ReactNode
  /** beside them on wide windows: usually `AppSection`, `DataSection` and `AccountSection` */
  beside: ReactNode
}

/** The settings of a kind with a shell of its own. */
export function SettingsPage({ subtitle, children, beside }: Props) {
  return (
    <Page title="Settings" subtitle={subtitle}>
      <Grid columns={[1, 2]} gap={useIsPhone() ? 0 : 14}>
        <div>{children}</div>
        <div>{beside}</div>
      </Grid>
      <Text size="label" align="center">
        Tallivo v{programVersion}
      </Text>
    </Page>
  )
}

interface ProfileProps<V> {
  rows: SettingRows<V>
  nameLabel?: string
  /** an example, shown in the tagline's label */
  tagline?: string
  /** after name, tagline, address and phone: the owner, a licence number */
  more?: readonly SettingField<V>[]
}

/** Who the shop is on its bills, and its logo. */
export function ProfileSection<V extends Profile>({
  rows,
  nameLabel = 'Dukaan ka naam',
  tagline,
  more = [],
}: ProfileProps<V>) {
  const { shopName, address, phone, businessType } = letterheadOf(useShopController(), rows.settings)
  const logo = useShop(shopLogo)
  const usual = [
    { key: 'shop', label: nameLabel },
    { key: 'tagline', label: tagline ? `Tagline (${tagline})` : 'Tagline' },
    { key: 'address', label: 'Address' },
    { key: 'phone', label: 'Phone / WhatsApp' },
  ] as SettingField<V>[]
  const settings = { ...rows.settings, shop: shopName, address, phone }
  return (
    <SettingsSection title="Profile">
      <SettingsRow
        picture={<ShopLogo logo={logo} kind={businessType} size={36} />}
        title={shopName}
        detail="Logo • address • phone • bill par"
        onOpen={() =>
          editSettings<V>({ title: 'Dukaan ki profile', fields: [...usual, ...more], settings, save: rows.save })
        }
      />
      <LogoTile />
    </SettingsSection>
  )
}

interface AppProps {
  children?: ReactNode
  hasOwnPrinter?: boolean
  /** the user at work is not the owner */
  forStaff?: boolean
}

/** What belongs to this device: printer, keys, look and sound, and the sync. */
export function AppSection({ children, hasOwnPrinter, forStaff }: AppProps) {
  const paper = useShop(({ prefs }) => prefs.paperSize)
  const { opener, commands } = useMenu()
  const [support] = commands([commonEntries.support])
  const openWifi = opener(commonEntries.wifiSync)
  const hasCopies = useShopController().ports.backups !== undefined
  return (
    <>
      <SettingsSection title="App">
        {!hasOwnPrinter && (
          <SettingsRow
            icon="printer"
            title="Printer"
            detail="80mm Bluetooth • 58mm • A4"
            value={paper}
            onOpen={() => openEntry(commonEntries.printer)}
          />
        )}
        <SettingsRow
          icon="keyboard"
          title="Shortcut Keys"
          detail={say('A key for every job', 'Har kaam ki apni key')}
          onOpen={openShortcutPage}
        />
        {openWifi && (
          <SettingsRow
            icon="wifi"
            title="WiFi sync + Cloud"
            detail={say('Office PCs and mobiles together', 'Counter PC aur mobile ek saath')}
            onOpen={openWifi}
          />
        )}
        {support && (
          <SettingsRow
            icon="help"
            title={support.label}
            detail={say('Ask a question or report a problem', 'Sawal poochein ya masla batayein')}
            onOpen={support.open}
          />
        )}
        {children}
        <LookSwitches />
      </SettingsSection>
      <CloudSection forStaff={forStaff} />
      {hasCopies && !forStaff && (
        <SettingsSection title={say('Daily Copies', 'Rozana copy')}>
          <CopyRows />
        </SettingsSection>
      )}
    </>
  )
}

interface DataProps {
  title?: string
  subtitle?: string
  /** how many records of each sort the shop has */
  counts: readonly (readonly [label: string, count: number | string])[]
  /** backup, restore, workbook, demo data; `backupActions` gives the first three */
  actions: readonly (PageAction | false | undefined)[]
  note?: string
}

export function DataSection(props: DataProps) {
  const { title = 'Backup aur data', subtitle = 'Apna data file mein mehfooz rakhein', counts, actions, note } = props
  return (
    <SettingsSection title={title} subtitle={subtitle}>
      <SettingsControl>
        <Stack gap={8}>
          <div>
            {counts.map(([label, count]) => (
              <KeyValueRow key={label} label={label} value={count} />
            ))}
          </div>
          <Stack row wrap gap={8}>
            {actions.map(
              (action) => action && <Button key={action.label} {...action} size="small" onPress={action.run} />,
            )}
          </Stack>
          {note && <Text size="label">{note}</Text>}
        </Stack>
      </SettingsControl>
    </SettingsSection>
  )
}

interface AccountProps {
  children?: ReactNode
  /** for a kind that asks more before it signs out */
  signOut?: typeof confirmSignOut
}

export function AccountSection({ children, signOut = confirmSignOut }: AccountProps) {
  const shop = useShopController()
  const email = useShop(({ account }) => account.email)
  const { longName } = kinds[useShop(kindOf)]
  return (
    <SettingsSection title="Account">
      <SettingsRow icon="mail" title="Email" detail={email} />
      <SettingsRow icon="store" title="Business type" detail={`${longName} • change nahi hota`} />
      {children}
      <SettingsRow icon="logout" title="Sign out" danger onOpen={() => signOut(shop)} />
    </SettingsSection>
  )
}

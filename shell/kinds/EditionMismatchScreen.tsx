/*
 * Tells the user that this program is for another kind of business than the account, and names the
 * edition to use instead. The download buttons appear only when the build was given an address,
 * and the WhatsApp button only when there is a support number. Checking again starts a sync, and
 * the other way on is to sign in with another account.
 */
import { useState } from 'react'
import { type BusinessType, kinds } from '#core/kinds.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { syncNow } from '#core/sync/runs/sync.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { openOutside, supportNumber } from '#kit/files/openOutside.ts'
import { FeatureIcon } from '#kit/icons/FeatureIcon.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { Text } from '#kit/typography/Text.tsx'
import { confirmSignOut } from '../settings/confirmSignOut.tsx'
import { AwningPage } from '../start/AwningPage.tsx'
import { openSupportWhatsApp } from '../support/supportCalls.ts'
import css from './EditionMismatchScreen.module.css'

/** The download address of editions, set at build time. `{kind}` and `{system}` in it are filled in. */
const downloads: string = import.meta.env.VITE_TALLIVO_DOWNLOADS ?? ''

const question = 'Assalam o Alaikum, mujhe apne karobar ki Tallivo app chahiye.'

/**
 * `kind` is the account's and `buildKind` the program's. Swapped, they would send the user to the
 * app that is already open.
 */
interface Props {
  kind: BusinessType
  buildKind: BusinessType
}

/** Shown when this build is for one kind of business and the account is of another. */
export function EditionMismatchScreen({ kind, buildKind }: Props) {
  const shop = useShopController()
  // Names the edition in the text and on both download buttons, so that they match.
  const title = kinds[kind].title
  // Fills in the address for one system: an ending of `{kind}-{system}` becomes `mobile-android`
  // for a mobile shop. `replace` with a string changes the first match only, so each placeholder
  // may stand in the address once.
  const download = (system: string) => openOutside(downloads.replace('{kind}', kind).replace('{system}', system))
  return (
    <AwningPage title="Yeh app doosre karobar ki hai" subtitle={`Tallivo • ${kinds[buildKind].shortName}`}>
      <Stack gap={16} align="center">
        <KindPicture kind={kind} />
        <Text align="center">
          Yeh app <b>{kinds[buildKind].shortName}</b> ke liye hai. Aap ka account{' '}
          <b className={css.kind}>{kinds[kind].shortName}</b> ka hai, is liye <b>{title}</b> istemal karein.
        </Text>
        <InfoBox icon="lock">Aap ka data mehfooz hai. Sahi app mein isi email se login karein.</InfoBox>
        {downloads && (
          <>
            <Button kind="primary" wide label={`${title} - Android APK`} onPress={() => download('android')} />
            <Button wide icon="download" label={`${title} - Windows`} onPress={() => download('windows')} />
          </>
        )}
        <Stack row wrap justify="center">
          <Button kind="link" label="Dobara check karein" onPress={() => syncNow(shop)} />
          <Button kind="link" label="Doosre account se login karein" onPress={() => confirmSignOut(shop)} />
          {supportNumber && (
            <Button kind="link" label="WhatsApp par madad" onPress={() => openSupportWhatsApp(question)} />
          )}
        </Stack>
        <Text size="label" align="center">
          Account ka karobar aik hi dafa chuna jata hai.
        </Text>
      </Stack>
    </AwningPage>
  )
}

/**
 * Shows the picture named after the kind, and the theme's icon once that picture has failed to
 * load. The `alt` is empty because the text below already names the kind.
 */
function KindPicture({ kind }: { kind: BusinessType }) {
  const [isMissing, setIsMissing] = useState(false)
  return (
    <span className={css.tile}>
      {isMissing ? (
        <FeatureIcon name={themeFor(kind).icon} size={56} colour="var(--kind)" />
      ) : (
        <img src={`assets/images/flavor/${kind}.png`} alt="" onError={() => setIsMissing(true)} />
      )}
    </span>
  )
}

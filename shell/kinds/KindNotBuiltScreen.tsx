/*
 * Tells the user that the account's kind of business has no screens in this version, and leaves
 * two ways on: saving a backup file or signing out. Both work on the open shop from
 * `useShopController`, so its data can still be copied from here. The kind itself is not changed.
 */
import { type BusinessType, kinds } from '../../core/kinds.ts'
import { useShopController } from '../../core/shop/useShop.ts'
import { Button } from '../../kit/buttons/Button.tsx'
import { FeatureIcon } from '../../kit/icons/FeatureIcon.tsx'
import { InfoBox } from '../../kit/surfaces/InfoBox.tsx'
import { Stack } from '../../kit/surfaces/Stack.tsx'
import { Text } from '../../kit/surfaces/Text.tsx'
import { themeFor } from '../../kit/theme/KindTheme.ts'
import { exportBackupFile } from '../settings/backupFile.ts'
import { signOut } from '../settings/signOut.ts'
import { AwningPage } from '../start/AwningPage.tsx'

/** For an account whose kind of business this version cannot run yet. */
export function KindNotBuiltScreen({ kind }: { kind: BusinessType }) {
  const shop = useShopController()
  // The name and the icon are looked up by kind, so `kinds` and the theme need an entry for a kind
  // even before its screens exist. The name is used three times below: as the page's title, in the
  // heading and in the text.
  const name = kinds[kind].longName
  return (
    <AwningPage title={name} subtitle="Tallivo • Abhi tayyar nahi">
      <Stack gap={16}>
        <Stack align="center" gap={8}>
          <FeatureIcon name={themeFor(kind).icon} size={72} colour="var(--kind)" />
          <Text size="title" as="h2" align="center">
            {`${name} is version mein nahi hai`}
          </Text>
          <Text align="center" tone="muted">
            Is account ka karobar {name} hai, aur us ki screens abhi ban rahi hain. Naya version aane par yehi account
            khul jayega.
          </Text>
        </Stack>
        <InfoBox tone="success" icon="lock">
          Aap ka data mehfooz hai. Us ki copy abhi bhi rakh sakte hain.
        </InfoBox>
        <Button wide icon="download" label="Backup file save karein" onPress={() => exportBackupFile(shop)} />
        <Button kind="quiet" wide label="Doosre account se login karein" onPress={() => signOut(shop)} />
      </Stack>
    </AwningPage>
  )
}

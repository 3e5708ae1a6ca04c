/*
 * Offers saving a backup to a file and restoring from one, then the rows for automatic copies,
 * which render nothing where the platform has no `backups` port. The handlers return the result of
 * their call, so `SettingsRow` can ignore presses while a promise is pending.
 */
import { useShopController } from '#core/shop/useShop.ts'
import { exportBackupFile, restoreBackupFile } from './backupFile.ts'
import { CopyRows } from './CopyRows.tsx'
import { SettingsRow } from './SettingsRow.tsx'
import { SettingsSection } from './SettingsSection.tsx'

export function BackupSection() {
  const shop = useShopController()
  return (
    <SettingsSection title="Backup & Restore">
      <SettingsRow
        icon="backup"
        title="Export backup file (save as)"
        detail="Backup file computer mein save karein"
        onOpen={() => exportBackupFile(shop)}
      />
      <SettingsRow
        icon="restore"
        title="Backup file se wapas layein"
        detail="Naam, rate aur settings file wale; baad ke bill rehte hain"
        onOpen={() => restoreBackupFile(shop)}
      />
      <CopyRows />
    </SettingsSection>
  )
}

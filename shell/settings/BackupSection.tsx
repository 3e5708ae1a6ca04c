import { useShopController } from '../../core/shop/useShop.ts'
import { exportBackupFile, restoreBackupFile } from './backupFile.ts'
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
        detail="Maujooda data ki jagah file ka data aa jata hai"
        onOpen={() => restoreBackupFile(shop)}
      />
    </SettingsSection>
  )
}

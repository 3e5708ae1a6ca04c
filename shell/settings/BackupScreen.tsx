/*
 * Gives the backup section a page of its own.
 */
import { Page } from '#kit/frame/Page.tsx'
import { BackupSection } from './BackupSection.tsx'

export function BackupScreen() {
  return (
    <Page title="Backup">
      <BackupSection />
    </Page>
  )
}

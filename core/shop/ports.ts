import type { LanClient } from '../sync/lanClient.ts'
import type { BackupPlatform } from './backup/runBackup.ts'

/** Occasions that the page celebrates with a sound and an animation. */
interface Feedback {
  kind: string
  title?: string
  detail?: string
  note?: string
}

/** What the shop needs of the folders above it. The page hands these in when it puts itself together. */
export interface Ports {
  /** a short message at the foot of the page */
  notice(text: string, isError?: boolean): void
  /** a notice that stays until it could be read: it was done, but something is amiss */
  warn(text: string): void
  feedback(feedback: Feedback): void
  /** the scanner's beep */
  playBeep(): void
  /** prints a stored bill as the printer settings ask; reports by notices */
  printBill(saleId: number): void
  /** this device's part in the shop's Wi-Fi sync */
  lan: LanClient
  /** how the page reaches servers; its own way when none is given */
  fetch?: typeof fetch
  /** where copies of the database can be kept; none in a page, which has no folders */
  backups?: BackupPlatform
}

import { formatDate } from '../../formats/dates.ts'

/** A folder for copies, where the platform has folders. */
export interface BackupFolder {
  list(): Promise<{ name: string; modified: number }[]>
  write(name: string, bytes: Uint8Array): Promise<void>
  remove(name: string): Promise<void>
}

export interface BackupPlatform {
  folders(name: string): Promise<BackupFolder[]>
  /** the open database as a file; none where it is not one */
  databaseFile(): Promise<Uint8Array | undefined>
}

const copiesKept = 10
const prefix = 'quorvane_backup_'

/** Copies the database into every backup folder. False when none took it; it never fails its caller. */
export async function runBackup(platform: BackupPlatform, now = Date.now()): Promise<boolean> {
  try {
    const bytes = await platform.databaseFile()
    if (!bytes) return false
    let done = 0
    for (const folder of await platform.folders('Tallivo')) {
      try {
        await folder.write(`${prefix}${formatDate(now, 'yyyyMMdd_HHmmss')}.db`, bytes)
        await folder.write('quorvane_latest.db', bytes)
        await pruneBackups(folder)
        done += 1
      } catch {
        // One full or missing folder must not keep the copy from the others.
      }
    }
    return done > 0
  } catch {
    return false
  }
}

async function pruneBackups(folder: BackupFolder): Promise<void> {
  const copies = (await folder.list()).filter((file) => file.name.startsWith(prefix))
  copies.sort((a, b) => b.modified - a.modified)
  for (const old of copies.slice(copiesKept)) await folder.remove(old.name).catch(() => undefined)
}

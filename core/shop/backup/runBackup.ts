import { formatDate } from '../../formats/dates.ts'

/** A folder with the copies of one shop. */
export interface BackupFolder {
  /** the names of its files */
  list(): Promise<string[]>
  read(name: string): Promise<Uint8Array>
  write(name: string, bytes: Uint8Array): Promise<void>
  remove(name: string): Promise<void>
}

/** What the desktop program does for copies. */
export interface BackupPlatform {
  /** those that can be reached now: a stick may be away */
  folders(): Promise<BackupFolder[]>
  /** the open database as a file; none where it is not one */
  databaseFile(): Promise<Uint8Array | undefined>
  places(): Promise<{ place: string; others: string[] }>
  /** keeps copies there from now on, or gives the reason why not */
  choose(place: string): Promise<string | undefined>
}

const prefix = 'quorvane_backup_'
const nameAt = (at: number) => `${prefix}${formatDate(at, 'yyyyMMdd_HHmmss')}.db`
const newestKept = 10
const monthsKept = 12

/** The automatic copies in a folder, the newest first. Those that somebody has saved there by hand are his own. */
export const copiesIn = async (folder: BackupFolder): Promise<string[]> =>
  (await folder.list())
    .filter((name) => /^quorvane_backup_\d{8}_\d{6}\.db$/.test(name))
    .sort()
    .reverse()

/** When a copy was made: its name tells it also after the file was moved. */
export function copiedAt(name: string): number {
  const [year, month, day, hour, minute] = name.match(/\d\d/g)!.slice(1).map(Number)
  return new Date(2000 + year, month - 1, day, hour, minute).getTime()
}

/** Whether the owner has to hear that there was no newer copy. */
export const isOverdue = (last: number): boolean => Date.now() - last > 3 * 86_400_000

/**
 * Copies the database into every backup folder whose newest copy is older than `pause` milliseconds. True when one
 * took it; it never fails its caller.
 */
export async function runBackup(platform: BackupPlatform, now = Date.now(), pause = 0): Promise<boolean> {
  let [bytes, done]: [Uint8Array | undefined, number] = [undefined, 0]
  const copyInto = async (folder: BackupFolder) => {
    // one from a day on which the clock was ahead does not count
    const newest = (await copiesIn(folder)).find((name) => name <= nameAt(now))
    if (newest && newest > nameAt(now - pause)) return
    bytes ??= await platform.databaseFile()
    if (!bytes) throw new Error('There is nothing to copy.')
    await folder.write(nameAt(now), bytes)
    done += 1
    await pruneBackups(folder)
    // whoever looks for a copy by hand finds the newest by this name
    await folder.write('quorvane_latest.db', bytes)
  }
  for (const folder of await platform.folders().catch(() => [])) {
    // One full or missing folder must not keep the copy from the others.
    await copyInto(folder).catch(console.warn)
  }
  return done > 0
}

/** Leaves the newest copies, and the last one of each month. */
async function pruneBackups(folder: BackupFolder): Promise<void> {
  const months = new Set<string>()
  for (const [at, name] of (await copiesIn(folder)).entries()) {
    const month = name.slice(prefix.length, prefix.length + 6)
    const isKept = at < newestKept || (!months.has(month) && months.size < monthsKept)
    months.add(month)
    if (!isKept) await folder.remove(name).catch(() => undefined)
  }
}

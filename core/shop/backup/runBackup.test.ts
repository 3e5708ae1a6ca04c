import { expect, it } from 'vitest'
import { formatDate } from '../../formats/dates.ts'
import { type BackupFolder, type BackupPlatform, copiedAt, runBackup } from './runBackup.ts'

function folder(names: string[] = []): BackupFolder & { files: Set<string> } {
  const files = new Set(names)
  return {
    files,
    list: async () => [...files],
    read: async () => new Uint8Array(8),
    write: async (name) => void files.add(name),
    remove: async (name) => void files.delete(name),
  }
}

const platform = (...folders: BackupFolder[]) =>
  ({
    folders: async () => folders,
    databaseFile: async () => new Uint8Array(8),
  }) as Partial<BackupPlatform> as BackupPlatform

const hour = 3_600_000

it('keeps the ten newest copies, the last of each month, and what is not its own', async () => {
  const others = ['quorvane_backup_20250131_1745.db', 'notes.txt']
  const good = folder(others)
  // three times a day from 20 December to 14 February
  const last = new Date(2026, 1, 14, 17, 45, 9).getTime()
  for (let at = last - 56 * 24 * hour; at <= last; at += 8 * hour)
    expect(await runBackup(platform(good), at)).toBe(true)
  const days = [
    '20251231_174509',
    '20260131_174509',
    '20260211_174509',
    ...[12, 13, 14].flatMap((day) => ['01', '09', '17'].map((hour) => `202602${day}_${hour}4509`)),
  ]
  expect([...good.files].sort()).toEqual(
    [...others, ...days.map((day) => `quorvane_backup_${day}.db`), 'quorvane_latest.db'].sort(),
  )
  expect(copiedAt('quorvane_backup_20260214_174509.db')).toBe(new Date(2026, 1, 14, 17, 45).getTime())
})

it('waits while the last copy is young, also after a day on which the clock was ahead', async () => {
  const now = Date.now()
  const named = (at: number) => `quorvane_backup_${formatDate(at, 'yyyyMMdd_HHmmss')}.db`
  expect(await runBackup(platform(folder([named(now - hour)])), now, 4 * hour)).toBe(false)
  expect(await runBackup(platform(folder([named(now - 5 * hour), named(now + 99 * hour)])), now, 4 * hour)).toBe(true)
})

it('a full folder keeps the copy from no other', async () => {
  const full = { ...folder(), write: () => Promise.reject(new Error('full')) }
  expect(await runBackup(platform(full, folder()))).toBe(true)
  expect(await runBackup(platform(full))).toBe(false)
})

it('is false where there is nothing to copy, or nowhere to', async () => {
  const nothing = { ...platform(folder()), databaseFile: async () => undefined }
  expect(await runBackup(nothing)).toBe(false)
  expect(await runBackup(platform())).toBe(false)
})

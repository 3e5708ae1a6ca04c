import { expect, it } from 'vitest'
import { type BackupFolder, runBackup } from './runBackup.ts'

function folder(names: string[] = []): BackupFolder & { files: Map<string, number> } {
  const files = new Map(names.map((name, age) => [name, age]))
  return {
    files,
    list: async () => [...files].map(([name, modified]) => ({ name, modified })),
    write: async (name) => void files.set(name, 1_000),
    remove: async (name) => void files.delete(name),
  }
}

it('keeps the ten newest copies, the latest one and what is not its own', async () => {
  const copies = Array.from({ length: 12 }, (_, age) => `quorvane_backup_2026010${age % 10}_00000${age}.db`)
  const full = { ...folder(), write: () => Promise.reject(new Error('full')) }
  const good = folder([...copies, 'notes.txt'])
  const platform = { folders: async () => [full, good], databaseFile: async () => new Uint8Array(8) }
  expect(await runBackup(platform, new Date(2026, 1, 14, 17, 45, 9).getTime())).toBe(true)
  const kept = [...good.files.keys()]
  expect(kept.filter((name) => name.startsWith('quorvane_backup_'))).toHaveLength(10)
  expect(kept).toEqual(
    expect.arrayContaining(['quorvane_backup_20260214_174509.db', 'quorvane_latest.db', 'notes.txt']),
  )
  expect(kept).not.toContain(copies[0])
})

it('is false where there is nothing to copy, or nowhere to', async () => {
  expect(await runBackup({ folders: async () => [folder()], databaseFile: async () => undefined })).toBe(false)
  expect(await runBackup({ folders: async () => [], databaseFile: async () => new Uint8Array(8) })).toBe(false)
})

import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { inTransaction, type Sqlite } from '#core/database/files/sqlite.ts'

/**
 * Which menu entries an account has: `features.json` in its own folder or, without one, that of the server. Whoever
 * runs the server writes them: `{"f": {"mobile.service": {"on": false}}, "modules": [], "extra": []}`.
 */
export async function readSwitches(folder: string, account: string): Promise<object> {
  for (const place of [join(folder, 'accounts', account), folder]) {
    const file = join(place, 'features.json')
    const content = await readFile(file, 'utf8').catch(() => undefined)
    if (content === undefined) continue
    try {
      const { f = {}, modules = [], extra = [] } = JSON.parse(content)
      return { f, modules, extra }
    } catch (error) {
      console.error(`${file}: ${(error as Error).message}`)
    }
  }
  return { f: {}, modules: [], extra: [] }
}

/** More than the program has. */
const mostPages = 500

/** Counts for each page in how many reports an account named it. */
export function notePageUse(database: Sqlite, account: string, pages: unknown, now: number): void {
  if (!Array.isArray(pages)) return
  const names = pages.filter((page) => typeof page === 'string' && /^[\w.-]{1,80}$/.test(page))
  inTransaction(database, () => {
    for (const name of new Set(names.slice(0, 200)))
      database.all(
        `INSERT INTO page_use SELECT ?1, ?2, 1, ?3
          WHERE (SELECT count(*) FROM page_use WHERE account = ?1) < ${mostPages}
            OR EXISTS (SELECT 1 FROM page_use WHERE account = ?1 AND page = ?2)
          ON CONFLICT DO UPDATE SET reports = reports + 1, last_at = excluded.last_at`,
        account,
        name,
        now,
      )
  })
}

import { randomBytes } from 'node:crypto'
import { chmodSync, existsSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { dirname } from 'node:path'
import { openNodeSqlite } from '#core/database/files/nodeFiles.ts'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import type { HubStore } from './HubStore.ts'
import { openOrBeginAnew, type Take } from './openOrBeginAnew.ts'
import { takeOver } from './takeOver.ts'
import { photoSchema } from './withoutPhotos.ts'

/** An access token for a device. */
export const newToken = () => randomBytes(24).toString('hex')
export const newHubId = () => randomBytes(8).toString('hex')

// Every commit reaches the disk before it is answered: the device then forgets the change, and where the power fails
// often a hub that lost the last minute would also count its revisions twice.
const schema = `
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = FULL;
  PRAGMA busy_timeout = 5000;
  CREATE TABLE IF NOT EXISTS meta (k TEXT PRIMARY KEY, v TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS docs (
    col TEXT NOT NULL, id TEXT NOT NULL, data TEXT NOT NULL, rev INTEGER NOT NULL, deleted INTEGER NOT NULL DEFAULT 0,
    writers TEXT NOT NULL DEFAULT '', marks TEXT NOT NULL DEFAULT '', PRIMARY KEY (col, id));
  CREATE INDEX IF NOT EXISTS idx_docs_rev ON docs (col, rev);
  CREATE TABLE IF NOT EXISTS applied_ops (op_key TEXT PRIMARY KEY, at INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS outbox (
    seq INTEGER PRIMARY KEY AUTOINCREMENT, op_key TEXT NOT NULL, writes TEXT NOT NULL, created_at INTEGER NOT NULL,
    attempts INTEGER NOT NULL DEFAULT 0, last_error TEXT NOT NULL DEFAULT '');
  CREATE TABLE IF NOT EXISTS refused (
    seq INTEGER PRIMARY KEY, op_key TEXT NOT NULL, writes TEXT NOT NULL, created_at INTEGER NOT NULL,
    last_error TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS history (rev INTEGER PRIMARY KEY, at INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS stock_counts (
    id TEXT PRIMARY KEY, at INTEGER NOT NULL, device TEXT NOT NULL, number INTEGER NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS shelf_moves (
    id TEXT NOT NULL, at INTEGER NOT NULL, device TEXT NOT NULL, number INTEGER NOT NULL, pieces REAL NOT NULL);
  CREATE INDEX IF NOT EXISTS idx_shelf_moves ON shelf_moves (id, at);
  CREATE TABLE IF NOT EXISTS device_positions (position TEXT PRIMARY KEY, checked INTEGER NOT NULL DEFAULT 0);
  CREATE TABLE IF NOT EXISTS devices (
    token TEXT PRIMARY KEY, name TEXT NOT NULL, install_id TEXT NOT NULL, ip TEXT NOT NULL DEFAULT '',
    created_at INTEGER NOT NULL, last_seen INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS removed_devices (token TEXT PRIMARY KEY, at INTEGER NOT NULL);
`

/** Under its old name the store is known to the devices, which send it again what it has lost. */
const pairings = ['devices', "meta WHERE k IN ('hub_id', 'owner_uid', 'local_token')"]
const always = [...pairings, 'removed_devices', 'outbox WHERE json_valid(writes)', 'refused WHERE json_valid(writes)']
const soundDocs = "docs WHERE iif(json_valid(data), json_type(data), '') = 'object'"
const besideDocs = ['meta', 'applied_ops', 'stock_counts', 'shelf_moves', 'history', 'device_positions']

export const copyOf = (path: string) => `${path}.pairings`

/** `:memory:` as path keeps everything in memory. Devices that were paired stay so when a damaged store begins anew. */
export function openHubDatabase(path: string, forwards: boolean): Sqlite {
  if (path === ':memory:') return prepared(openNodeSqlite(path), forwards)
  const folder = dirname(path)
  mkdirSync(folder, { recursive: true })
  // the tokens in it are for this user only
  chmodSync(folder, 0o700)
  return openOrBeginAnew(path, (database) => prepared(database, forwards, copyOf(path)), salvage)
}

/**
 * Takes over what can be read. Under its next generation the devices compare the store with theirs, and send what is missing;
 * a Main device also reads the internet server again. A store of which no document is left begins as a new one.
 */
function salvage(database: Sqlite, take: Take): void {
  for (const rows of always) take(rows)
  if (!take(soundDocs) && database.all('SELECT 1 FROM docs LIMIT 1').length === 0) return
  for (const table of besideDocs) take(table)
  const sql = `SELECT max(rev) AS rev FROM (SELECT rev FROM docs UNION ALL SELECT rev FROM history
    UNION ALL SELECT CAST(v AS INTEGER) FROM meta WHERE k = 'rev')`
  const [{ rev }] = database.all<{ rev: number }>(sql)
  const set = 'INSERT OR REPLACE INTO meta (k, v) VALUES (?, ?)'
  database.all(set, 'rev', String(rev))
  const [known] = database.all<{ v: string }>("SELECT v FROM meta WHERE k = 'generation'")
  database.all(set, 'generation', String(Number(known?.v ?? 0) + 1))
  database.exec("DELETE FROM meta WHERE k GLOB 'cloud_mark_*'")
}

/** Keeps the pairings once more in a file of their own, for the day when nothing of the store can be read. */
export function copyPairings({ path, database }: HubStore): void {
  if (path === ':memory:') return
  const next = `${copyOf(path)}.new`
  try {
    rmSync(next, { force: true })
    database.all('ATTACH ? AS copy', next)
    try {
      for (const rows of pairings)
        database.exec(`CREATE TABLE copy.${rows.split(' ')[0]} AS SELECT * FROM main.${rows}`)
    } finally {
      database.exec('DETACH copy')
    }
    renameSync(next, copyOf(path))
  } catch (error) {
    console.warn(`LAN hub: pairings not copied: ${(error as Error).message}`)
  }
}

function prepared(database: Sqlite, forwards: boolean, copy = ''): Sqlite {
  database.exec(schema)
  const isNew = database.all("SELECT 1 FROM meta WHERE k = 'hub_id'").length === 0
  if (isNew && existsSync(copy)) for (const rows of pairings) takeOver(database, copy, rows)
  const begun = { rev: '0', hub_id: newHubId(), local_token: newToken() }
  for (const [key, value] of Object.entries(begun))
    database.all('INSERT OR IGNORE INTO meta (k, v) VALUES (?, ?)', key, value)
  database.exec("INSERT OR IGNORE INTO history (rev, at) SELECT v, 0 FROM meta WHERE k = 'rev'")
  // On the shop's Wi-Fi photos take no time.
  if (!forwards) database.exec(photoSchema)
  return database
}

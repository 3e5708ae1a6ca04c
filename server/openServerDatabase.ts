import { randomBytes } from 'node:crypto'
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { isSound } from '#core/database/files/isWhole.ts'
import type { Sqlite } from '#core/database/files/sqlite.ts'
import { damageOf, openOrBeginAnew } from '#hub/store/openOrBeginAnew.ts'

/** What a server keeps beside the documents of its accounts. */
export function openServerDatabase(folder: string): Sqlite {
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  return openOrBeginAnew(join(folder, 'server.sqlite'), prepare, (_, take) => void tables.map(take))
}

/** In an order in which each finds there what it refers to. */
const tables = ['settings', 'accounts', 'sessions', 'homes', 'links', 'tickets', 'messages', 'page_use', 'guest_keys']

function prepare(database: Sqlite): void {
  database.exec(`
    PRAGMA journal_mode = WAL;
    PRAGMA busy_timeout = 5000;
    PRAGMA foreign_keys = ON;
    CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS accounts (
      id TEXT PRIMARY KEY, email TEXT NOT NULL, password TEXT NOT NULL, verified INTEGER NOT NULL,
      disabled INTEGER NOT NULL DEFAULT 0, created_at INTEGER NOT NULL);
    CREATE TABLE IF NOT EXISTS sessions (
      id INTEGER PRIMARY KEY AUTOINCREMENT, account TEXT NOT NULL REFERENCES accounts (id), refresh TEXT NOT NULL UNIQUE,
      used_at INTEGER NOT NULL);
    CREATE INDEX IF NOT EXISTS sessions_used ON sessions (used_at);
    CREATE TABLE IF NOT EXISTS homes (
      account TEXT NOT NULL REFERENCES accounts (id), address TEXT NOT NULL, used_at INTEGER NOT NULL,
      PRIMARY KEY (account, address));
    CREATE TABLE IF NOT EXISTS links (
      code TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts (id), purpose TEXT NOT NULL,
      until INTEGER NOT NULL);
    CREATE TABLE IF NOT EXISTS tickets (
      id INTEGER PRIMARY KEY AUTOINCREMENT, account TEXT NOT NULL REFERENCES accounts (id), subject TEXT NOT NULL,
      cat TEXT NOT NULL, app TEXT NOT NULL, status TEXT NOT NULL DEFAULT 'open', created_at INTEGER NOT NULL,
      updated_at INTEGER NOT NULL);
    CREATE INDEX IF NOT EXISTS tickets_account ON tickets (account);
    CREATE TABLE IF NOT EXISTS messages (
      id INTEGER PRIMARY KEY AUTOINCREMENT, ticket INTEGER NOT NULL REFERENCES tickets (id), who TEXT NOT NULL,
      name TEXT NOT NULL, body TEXT NOT NULL, at INTEGER NOT NULL, seen INTEGER NOT NULL);
    CREATE INDEX IF NOT EXISTS messages_ticket ON messages (ticket);
    CREATE TABLE IF NOT EXISTS page_use (
      account TEXT NOT NULL REFERENCES accounts (id), page TEXT NOT NULL, reports INTEGER NOT NULL, last_at INTEGER NOT NULL,
      PRIMARY KEY (account, page));
    CREATE TABLE IF NOT EXISTS guest_keys (key TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts (id));
  `)
  database.all('INSERT OR IGNORE INTO settings VALUES (?, ?)', 'secret', randomBytes(32).toString('hex'))
  // The file is small, and damage that showed only later would end every login.
  if (!isSound(database)) throw damageOf('accounts')
}

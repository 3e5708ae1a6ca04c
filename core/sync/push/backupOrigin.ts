import { installId } from '../../database/installId.ts'
import type { Tx } from '../../database/Tx.ts'
import { ofBackups, positionKey, storeKey } from '../syncKeys.ts'
import { seriesOf } from './ownMarks.ts'

/*
 * A backup may hold changes that were still unsent when it was made, and they may or may not have arrived since. So the
 * file says which device made it and which stores that device knew. After a restore those changes go out under their
 * old keys, and such a store applies each of them once. The file also has the device's positions, which tell a store
 * that is older than the backup.
 */

/** Adds the table to the shop's database, for as long as it is being exported. */
export function writeOrigin(tx: Tx): void {
  installId(tx)
  removeOrigin(tx)
  tx.query('CREATE TABLE backup_origin (key TEXT NOT NULL, value TEXT NOT NULL)')
  tx.query(
    `INSERT INTO backup_origin SELECT key, value FROM prefs.preferences
       WHERE key = 'install_id' OR key GLOB ? OR key GLOB ?`,
    storeKey('*'),
    positionKey('*'),
  )
  // The backup may send these again under the same keys, also to another store. So what is changed from now on goes under keys of
  // its own, and these are of a series that no target has. All backups share it: each new one gives the records a new total.
  const [{ first }] = tx.query<{ first: number | null }>('SELECT min(id) AS first FROM pending_sync WHERE attempts = 0')
  const sql = 'UPDATE pending_sync SET attempts = 1, series = ? WHERE attempts = 0'
  if (first) tx.query(sql, -seriesOf(tx, ofBackups, first))
}

export function removeOrigin(tx: Tx): void {
  tx.query('DROP TABLE IF EXISTS backup_origin')
}

/** Notes the origin in each unsent change of a restored file. Without a known origin they are dropped. */
export function adoptOrigin(tx: Tx): void {
  const hasOrigin = tx.query("SELECT 1 FROM sqlite_master WHERE name = 'backup_origin'").length > 0
  const valuesOf = (pattern: string) =>
    hasOrigin
      ? tx
          .query("SELECT value ->> '$' AS value FROM backup_origin WHERE key GLOB ? AND json_valid(value)", pattern)
          .map((row) => String(row.value))
      : []
  const [device = ''] = valuesOf('install_id')
  if (!/^[0-9a-f]{32}$/.test(device)) tx.query('DELETE FROM pending_sync')
  // A row that came from an earlier backup keeps the origin it has.
  tx.query(
    `UPDATE pending_sync SET status = 'NEW', attempts = attempts + 1,
       payload = json_insert(iif(json_valid(payload), payload, '{}'), '$.origin', ?, '$.stores', json(?))`,
    device,
    JSON.stringify(valuesOf(storeKey('*'))),
  )
  if (hasOrigin) {
    const sql =
      'REPLACE INTO prefs.preferences SELECT key, value FROM backup_origin WHERE json_valid(value) AND key GLOB ?'
    tx.query(sql, positionKey('*'))
  }
  removeOrigin(tx)
}

/**
 * Drops what a restored backup had still to send of documents, and of presses that count once, where its device did not know this
 * store: that may have it by an upload, and could not tell. Of changes of records their marks tell.
 */
export function dropChangesUnknownTo(tx: Tx, store: string): void {
  tx.query(
    `DELETE FROM pending_sync WHERE json_valid(payload) AND payload ->> 'origin' IS NOT NULL
       AND (opType GLOB 'DOC*' OR once <> '')
       AND NOT EXISTS (SELECT 1 FROM json_each(payload, '$.stores') WHERE value = ?)`,
    store,
  )
}

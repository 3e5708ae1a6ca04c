import { enqueue } from './outbox.ts'
import { nameKeySql, type RecordTable } from './recordTable.ts'
import type { Tx } from './Tx.ts'

/**
 * The record of this name, whatever its letter case and the blanks in it. Two counters may have entered the same one
 * before they heard of each other: all devices then mean the one that was entered first.
 */
export function findByName<R extends { id: number; uid: string; name: string; createdAt: number }>(
  tx: Tx,
  table: RecordTable<R>,
  name: string,
): R | undefined {
  const isCalled = `${nameKeySql('`name`')} = ${nameKeySql('?')}`
  const row = tx.query(
    `SELECT * FROM \`${table.name}\` WHERE ${isCalled} ORDER BY createdAt, uid LIMIT 1`,
    name.trim(),
  )[0]
  return row && table.read(row)
}

/** Queues an edit with the fields that it changed: what other devices change of the record at the same time stays. */
export function enqueueEdit<R extends { id: number; uid: string }>(
  tx: Tx,
  table: RecordTable<R>,
  before: R,
  after: R,
): void {
  const keys = table.columns.filter((name) => after[name as keyof R] !== before[name as keyof R])
  enqueue(tx, 'UPSERT', table.entity!, after.uid, before.uid ? { keys } : {})
}

/** Deletes a record here and on the account's other devices. */
export function deleteRecord<R extends { id: number; uid: string }>(tx: Tx, table: RecordTable<R>, id: number): void {
  const stored = tx.get(table, id)
  if (!stored) return
  tx.remove(table, id)
  const { balanceToGet, balanceToGive = balanceToGet } = stored as { balanceToGet?: number; balanceToGive?: number }
  if (stored.uid) enqueue(tx, 'DELETE', table.entity!, stored.uid, { owed: balanceToGive })
}

/** Whether this device knows that the record was deleted, here or elsewhere. */
export function wasDeleted<R extends { id: number }>(tx: Tx, table: RecordTable<R>, uid: string): boolean {
  const waits = "SELECT 1 FROM pending_sync WHERE opType = 'DELETE' AND entityType = ? AND refUid = ?"
  const sql = `SELECT 1 FROM removals WHERE col = ? AND uid = ? UNION ALL ${waits}`
  return tx.query(sql, table.name, uid, table.entity!, uid).length > 0
}

import type { RecordTable } from '../records/recordTable.ts'
import { enqueue } from './outbox.ts'
import type { Tx } from './Tx.ts'

/** Deletes a record here and on the account's other devices. */
export function deleteRecord<R extends { id: number; uid: string }>(tx: Tx, table: RecordTable<R>, id: number): void {
  const stored = tx.get(table, id)
  if (!stored) return
  tx.remove(table, id)
  if (stored.uid) enqueue(tx, 'DELETE', table.entity!, stored.uid)
}

import type { DocFamily } from '#core/database/documents/docFamily.ts'
import { keyRange } from '#core/database/documents/docQueries.ts'
import type { Tx } from '#core/database/Tx.ts'
import type { Sale } from '#core/sales/sale.ts'

/** The key of the plan or service that names this bill. */
export function recordOfBill(tx: Tx, { collection, prefix }: DocFamily, { uid }: Sale): string | undefined {
  if (!uid) return undefined
  const [rows, ...range] = keyRange(collection, prefix)
  const sql = `SELECT uid ${rows} AND iif(json_valid(data), json_extract(data, '$.saleUid'), NULL) = ?`
  return tx.query<{ uid: string }>(sql, ...range, uid)[0]?.uid
}
